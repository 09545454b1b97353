import type { Rial } from './rial'

/**
 * How far a payment has come, as far as this client understands it. `pending` and `awaitingGateway` are still moving;
 * of `requiresReview` and `unknown` nobody can say yet whether it was paid.
 */
export type PaymentState =
  'pending' | 'awaitingGateway' | 'paid' | 'failed' | 'cancelled' | 'expired' | 'requiresReview' | 'unknown'

/** What the wallet service knows of one payment. */
export interface PaymentSnapshot {
  readonly paymentId: string
  readonly status: PaymentState
  /** The gateway's page, on which it is paid. */
  readonly redirectUrl: string | null
  readonly amount: Rial | null
  /** The gateway's reference number. */
  readonly refId: string | null
  /** When the service advises to ask again. */
  readonly nextCheckAtUtc: Date | null
  /** What it pays for; null for a top-up of the wallet. */
  readonly source: string | null
}

/** Nothing was paid, and nothing will be: another payment may take its place. */
export const hasFailed = ({ status }: PaymentSnapshot): boolean =>
  status === 'failed' || status === 'cancelled' || status === 'expired'

export const isMoving = ({ status }: PaymentSnapshot): boolean =>
  status === 'pending' || status === 'awaitingGateway'

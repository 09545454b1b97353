import type { Rial } from './rial'

/**
 * The status of a payment. `pending` and `awaitingGateway` will still change. With `requiresReview` and `unknown` (a
 * status that this client does not know) the payment may or may not have been made.
 */
export type PaymentState =
  'pending' | 'awaitingGateway' | 'paid' | 'failed' | 'cancelled' | 'expired' | 'requiresReview' | 'unknown'

/** What the wallet service knows of one payment. */
export interface PaymentSnapshot {
  readonly paymentId: string
  readonly status: PaymentState
  /** The gateway's page on which the user pays. */
  readonly redirectUrl: string | null
  readonly amount: Rial | null
  /** The gateway's reference number. */
  readonly refId: string | null
  /** When the service advises to check the payment again. */
  readonly nextCheckAtUtc: Date | null
  /** The kind of order that is paid; null for a top-up of the wallet. */
  readonly source: string | null
}

/** Whether the payment has ended without being paid, so that a new one may be started. */
export const hasFailed = ({ status }: PaymentSnapshot): boolean =>
  status === 'failed' || status === 'cancelled' || status === 'expired'

export const isMoving = ({ status }: PaymentSnapshot): boolean =>
  status === 'pending' || status === 'awaitingGateway'

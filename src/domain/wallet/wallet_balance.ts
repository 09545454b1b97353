import type { Rial } from '@/domain/payments/rial'

/** A coach's earnings that have not been paid out yet, divided as the service does. */
export interface WalletBalance {
  /** Can be withdrawn. */
  readonly availableRial: Rial
  /** Not released for withdrawal yet. The other amounts do not include it. */
  readonly pendingRial: Rial
  /** Reserved for withdrawals that are in progress. */
  readonly reservedRial: Rial
  readonly debtRial: Rial
}

import type { Rial } from '@/domain/payments/rial'

/** What a coach has earned and not yet been paid out, as the service divides it. */
export interface WalletBalance {
  /** Can be withdrawn. */
  readonly availableRial: Rial
  /** Not released yet: beside the rest, not a part of it. */
  readonly pendingRial: Rial
  /** Held for withdrawals under way. */
  readonly reservedRial: Rial
  readonly debtRial: Rial
}

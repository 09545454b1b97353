import type { Rial } from '@/domain/payments/rial'

/** A program that a coach has sold. */
export interface EarningSale {
  readonly orderId: string
  /** The sport of the program. */
  readonly categoryId: string
  readonly grossRial: Rial
  readonly commissionRial: Rial
  readonly netRial: Rial
  readonly createdAtUtc: Date
}

import type { Rial } from '@/domain/payments/rial'

/** Whether it is proven that the account's national ID belongs to its user, and what proving costs. */
export interface FinancialIdentityStatus {
  /** False: there is no financial verification for this user now. */
  readonly isEnabled: boolean
  readonly isVerified: boolean
  readonly hasBirthDate: boolean
  readonly identityFeeRial: Rial
  readonly bankAccountFeeRial: Rial
  /** Null until the profile has one. */
  readonly maskedNationalId: string | null
  readonly maskedMobile: string | null
  readonly verifiedAtUtc: Date | null
  /** Changes with the national ID; a verification holds for one version. */
  readonly version: number
}

/** A national ID that the account had before. */
export interface FinancialIdentityHistory {
  readonly id: string
  readonly maskedNationalId: string
  readonly reason: string
  readonly archivedAtUtc: Date
}

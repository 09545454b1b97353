import type { Rial } from '@/domain/payments/rial'

/** Whether the account's national ID is verified as its user's own, and what verifications cost. */
export interface FinancialIdentityStatus {
  /** False if financial verification is not available to this user at present. */
  readonly isEnabled: boolean
  readonly isVerified: boolean
  readonly hasBirthDate: boolean
  readonly identityFeeRial: Rial
  readonly bankAccountFeeRial: Rial
  /** Null until the user's profile has a national ID. */
  readonly maskedNationalId: string | null
  readonly maskedMobile: string | null
  readonly verifiedAtUtc: Date | null
  /** Changes with the national ID. A verification is valid for one version only. */
  readonly version: number
}

/** A national ID that the account had before. */
export interface FinancialIdentityHistory {
  readonly id: string
  readonly maskedNationalId: string
  readonly reason: string
  readonly archivedAtUtc: Date
}

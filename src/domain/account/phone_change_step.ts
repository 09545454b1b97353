import type { PhoneNumber } from './phone_number'

/** What an account's move to another number has come to. */
export interface PhoneChangeStep {
  readonly newPhoneNumber: PhoneNumber
  readonly changeToken: string
  /** Each goes back with the code that was sent to that number. */
  readonly currentMobileOtpToken: string
  readonly newMobileOtpToken: string | null
  readonly requiresCurrentPassword: boolean
  readonly otpExpiresAt: Date
}

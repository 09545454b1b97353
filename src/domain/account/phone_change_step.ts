import type { PhoneNumber } from './phone_number'

/** The state of an unfinished phone number change, stored so that it can continue after a reload. */
export interface PhoneChangeStep {
  readonly newPhoneNumber: PhoneNumber
  readonly changeToken: string
  /**
   * Each of these two tokens has to be sent with the code that its number has received. The token for the new number is
   * null until the current number is confirmed.
   */
  readonly currentMobileOtpToken: string
  readonly newMobileOtpToken: string | null
  readonly requiresCurrentPassword: boolean
  readonly otpExpiresAt: Date
}

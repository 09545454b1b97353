import type { PhoneNumber } from './phone_number'

/** What a password recovery has come to. */
export interface PasswordRecoveryStep {
  readonly phoneNumber: PhoneNumber
  /** Goes back with the code from the phone. */
  readonly otpToken: string
  /** Goes back with the code from the e-mail; null until that is sent. */
  readonly emailToken: string | null
  readonly maskedEmail: string | null
  /** Until when the code that was sent last can be typed. */
  readonly otpExpiresAt: Date
}

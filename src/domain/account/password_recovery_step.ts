import type { PhoneNumber } from './phone_number'

/** The state of an unfinished password recovery, stored so that it can continue after a reload. */
export interface PasswordRecoveryStep {
  readonly phoneNumber: PhoneNumber
  /** Has to be sent with the code from the phone. */
  readonly otpToken: string
  /** Has to be sent with the code from the e-mail; null until the service has sent that e-mail. */
  readonly emailToken: string | null
  readonly maskedEmail: string | null
  /** When the latest code expires. */
  readonly otpExpiresAt: Date
}

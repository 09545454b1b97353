import type { Result } from '@/core/errors/result'
import type { NewPassword } from './new_password'
import type { PasswordRecoveryChallenge } from './password_recovery_challenge'
import type { PhoneNumber } from './phone_number'
import type { SentCode } from './verification_repository'

export interface PasswordReset {
  phoneNumber: PhoneNumber
  emailToken: string
  /** The digits of the code from the e-mail. */
  code: string
  newPassword: NewPassword
}

/** Sets a new password for the two-step verification when the user has forgotten the old one. */
export abstract class PasswordRecoveryRepository {
  /** Requests a code for the phone, and returns the token that `validateSmsCode` needs with it. */
  abstract initiateRecovery(phoneNumber: PhoneNumber): Promise<Result<string>>
  abstract validateSmsCode(sent: SentCode): Promise<Result<PasswordRecoveryChallenge>>
  abstract resetPassword(reset: PasswordReset): Promise<Result<void>>
}

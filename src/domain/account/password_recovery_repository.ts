import type { Result } from '@/core/errors/result'
import type { NewPassword } from './new_password'
import type { PasswordRecoveryChallenge } from './password_recovery_challenge'
import type { PhoneNumber } from './phone_number'
import type { SentCode } from './verification_repository'

export interface PasswordReset {
  phoneNumber: PhoneNumber
  emailToken: string
  /** From the e-mail, as the user typed it. */
  code: string
  newPassword: NewPassword
}

/** A new two-step password for somebody who forgot theirs. */
export abstract class PasswordRecoveryRepository {
  /** Answers the token that goes back with the code from the phone. */
  abstract initiateRecovery(phoneNumber: PhoneNumber): Promise<Result<string>>
  abstract validateSmsCode(sent: SentCode): Promise<Result<PasswordRecoveryChallenge>>
  abstract resetPassword(reset: PasswordReset): Promise<Result<void>>
}

import type { Result } from '@/core/errors/result'
import type { PhoneNumber } from './phone_number'
import type { VerificationResult } from './verification_result'

export interface SentCode {
  phoneNumber: PhoneNumber
  /** As the user typed it. */
  code: string
  /** From the request for the code. */
  otpToken: string
}

/** Signing up and in, and the password that an account may ask for besides the code. */
export abstract class VerificationRepository {
  /** Answers the token that goes back with the code. */
  abstract requestVerificationCode(phoneNumber: PhoneNumber): Promise<Result<string>>
  abstract verifyCode(sent: SentCode): Promise<Result<VerificationResult>>
  abstract verifyTwoFactorAuth(
    twoFactorAuthToken: string,
    password: string,
  ): Promise<Result<VerificationResult>>
  abstract enable2FA(newPassword: string, email: string): Promise<Result<void>>
  abstract disable2FA(currentPassword: string): Promise<Result<void>>
}

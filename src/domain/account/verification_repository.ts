import type { Result } from '@/core/errors/result'
import type { PhoneNumber } from './phone_number'
import type { VerificationResult } from './verification_result'

export interface SentCode {
  phoneNumber: PhoneNumber
  /** The digits that the user has entered. */
  code: string
  /** The token that the request for the code has returned. */
  otpToken: string
}

/** Signs users up and in, and manages the two-step verification: a password that is asked for after the code. */
export abstract class VerificationRepository {
  /** Requests a code for the phone, and returns the token that `verifyCode` needs with it. */
  abstract requestVerificationCode(phoneNumber: PhoneNumber): Promise<Result<string>>
  abstract verifyCode(sent: SentCode): Promise<Result<VerificationResult>>
  abstract verifyTwoFactorAuth(
    twoFactorAuthToken: string,
    password: string,
  ): Promise<Result<VerificationResult>>
  abstract enable2FA(newPassword: string, email: string): Promise<Result<void>>
  abstract disable2FA(currentPassword: string): Promise<Result<void>>
}

/*
 * Checks the second factor by handing token and password to the verification repository. Both are
 * plain strings, so the compiler would not notice if their order in the call were swapped.
 */
import { UseCase } from '@/core/use_cases/use_case'
import type { VerificationResult } from '@/domain/entities/verification/verification_result'
import type { VerificationRepository } from '@/domain/repositories/verification_repository'

export interface VerifyTwoFactorAuthParams {
  twoFactorAuthToken: string
  password: string
}

export class VerifyTwoFactorAuthUseCase extends UseCase<VerificationResult, VerifyTwoFactorAuthParams> {
  constructor(private readonly verification: VerificationRepository) {
    super()
  }

  call({ twoFactorAuthToken, password }: VerifyTwoFactorAuthParams) {
    return this.verification.verifyTwoFactorAuth(twoFactorAuthToken, password)
  }
}

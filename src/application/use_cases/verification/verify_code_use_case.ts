/*
 * Hands the sent code to the verification repository and passes its answer on unchanged, so a
 * refusal reaches the caller just as the repository reports it.
 */
import { UseCase } from '@/core/use_cases/use_case'
import type { VerificationResult } from '@/domain/entities/verification/verification_result'
import type { SentCode, VerificationRepository } from '@/domain/repositories/verification_repository'

export class VerifyCodeUseCase extends UseCase<VerificationResult, SentCode> {
  constructor(private readonly verification: VerificationRepository) {
    super()
  }

  call(sent: SentCode) {
    return this.verification.verifyCode(sent)
  }
}

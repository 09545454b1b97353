import { UseCase } from '@/core/use_cases/use_case'
import type { PasswordRecoveryChallenge } from '@/domain/entities/password_recovery/password_recovery_challenge'
import type { PasswordRecoveryRepository } from '@/domain/repositories/password_recovery_repository'
import type { SentCode } from '@/domain/repositories/verification_repository'

/** Checks the code from the phone; the service then sends the second one by e-mail. */
export class ValidateRecoverySmsCodeUseCase extends UseCase<PasswordRecoveryChallenge, SentCode> {
  constructor(private readonly recovery: PasswordRecoveryRepository) {
    super()
  }

  call(sent: SentCode) {
    return this.recovery.validateSmsCode(sent)
  }
}

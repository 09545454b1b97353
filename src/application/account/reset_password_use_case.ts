import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { PasswordRecoveryRepository, PasswordReset } from '@/domain/account/password_recovery_repository'

/** Sets the new password, unless it breaks a rule: then nothing is sent. */
export class ResetPasswordUseCase extends UseCase<void, PasswordReset> {
  constructor(private readonly recovery: PasswordRecoveryRepository) {
    super()
  }

  async call(reset: PasswordReset): Promise<Result<void>> {
    const { violationKey } = reset.newPassword
    return violationKey ? failed(new ValidationFailure(violationKey)) : this.recovery.resetPassword(reset)
  }
}

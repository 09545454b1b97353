import { UnansweredFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { PasswordRecoveryRepository, PasswordReset } from '@/domain/account/password_recovery_repository'

/** Sets the new password, unless it breaks a rule: then nothing is sent. */
export class ResetPasswordUseCase extends UseCase<void, PasswordReset> {
  private unanswered: PasswordReset | null = null

  constructor(private readonly recovery: PasswordRecoveryRepository) {
    super()
  }

  async call(reset: PasswordReset): Promise<Result<void>> {
    const { violationKey } = reset.newPassword
    if (violationKey) return failed(new ValidationFailure(violationKey))
    const done = await this.send(reset)
    return !done.ok && done.failure instanceof UnansweredFailure ? this.send(reset) : done
  }

  private async send(reset: PasswordReset): Promise<Result<void>> {
    const done = await this.recovery.resetPassword(reset)
    if (done.ok) return done
    // The code serves once: one that is gone when the same is sent again has served.
    const hasServed = done.failure.messageKey === 'errors.session_timeout'
    if (hasServed && this.unanswered && isSame(reset, this.unanswered)) return success()
    if (done.failure instanceof UnansweredFailure) this.unanswered = reset
    return done
  }
}

const isSame = (one: PasswordReset, other: PasswordReset) =>
  one.emailToken === other.emailToken &&
  one.code === other.code &&
  one.newPassword.matches(other.newPassword.value)

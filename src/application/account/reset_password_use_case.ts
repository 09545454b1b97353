import type { SecureTimeService } from '@/application/device/secure_time_service'
import { UnansweredFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { PasswordRecoveryRepository, PasswordReset } from '@/domain/account/password_recovery_repository'

/** Shorter than a code lives: one that is refused sooner has served, a later one may be too old. */
const moment = 60_000

/** Sets the new password, unless it breaks a rule: then nothing is sent. */
export class ResetPasswordUseCase extends UseCase<void, PasswordReset> {
  private unanswered: { readonly reset: PasswordReset; readonly at: number } | null = null

  constructor(
    private readonly recovery: PasswordRecoveryRepository,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {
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
    const { unanswered } = this
    const isRepeated = unanswered !== null && isSame(reset, unanswered.reset)
    // The code serves once: one that is gone when the same is sent again has served.
    const isGone = done.failure.messageKey === 'errors.session_timeout'
    if (isGone && isRepeated && this.time.now() - unanswered.at < moment) return success()
    if (done.failure instanceof UnansweredFailure && !isRepeated) {
      this.unanswered = { reset, at: this.time.now() }
    }
    return done
  }
}

const isSame = (one: PasswordReset, other: PasswordReset) =>
  one.emailToken === other.emailToken &&
  one.code === other.code &&
  one.newPassword.matches(other.newPassword.value)

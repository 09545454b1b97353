import type { SecureTimeService } from '@/application/device/secure_time_service'
import { UnansweredFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { PasswordRecoveryRepository, PasswordReset } from '@/domain/account/password_recovery_repository'

/** In milliseconds: how long each code is valid at least. Only the service knows the exact time. */
const shortestCodeLife = 120_000

interface Params extends PasswordReset {
  /** When the code from the e-mail was requested, in milliseconds since the epoch; null if that is unknown. */
  readonly codeAskedAt: number | null
}

/** Sets the new password, unless it breaks a rule: then nothing is sent. */
export class ResetPasswordUseCase extends UseCase<void, Params> {
  private unanswered: PasswordReset | null = null

  constructor(
    private readonly recovery: PasswordRecoveryRepository,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {
    super()
  }

  async call(params: Params): Promise<Result<void>> {
    const { violationKey } = params.newPassword
    if (violationKey) return failed(new ValidationFailure(violationKey))
    const done = await this.send(params)
    return !done.ok && done.failure instanceof UnansweredFailure ? this.send(params) : done
  }

  private async send({ codeAskedAt, ...reset }: Params): Promise<Result<void>> {
    const done = await this.recovery.resetPassword(reset)
    if (done.ok) return done
    const isRepeated = this.unanswered !== null && isSame(reset, this.unanswered)
    if (isRepeated && done.failure.messageKey === 'errors.session_timeout') {
      // Each code works once: if it cannot have expired yet, the unanswered request has used it and set the password.
      const isYoung = codeAskedAt !== null && this.time.now() - codeAskedAt < shortestCodeLife
      return isYoung ? success() : failed(new ValidationFailure('errors.code_unanswered'))
    }
    if (done.failure instanceof UnansweredFailure) this.unanswered = reset
    return done
  }
}

const isSame = (one: PasswordReset, other: PasswordReset) =>
  one.emailToken === other.emailToken &&
  one.code === other.code &&
  one.newPassword.matches(other.newPassword.value)

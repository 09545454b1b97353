import type { AccountSafeguards } from '@/application/account/account_safeguards'
import { AccountContext } from '@/core/context/account_context'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import type { ResetIdentityParams, ResetIdentityUseCase } from './reset_identity_use_case'
import type { RestorePrivateKeyUseCase } from './restore_private_key_use_case'

export interface RecoverOrResetIdentityParams extends ResetIdentityParams {
  readonly action: IdentityRecoveryAction
}

/** Restores or replaces the account's key on a device that lacks it. In both cases, there is a backup afterwards. */
export class RecoverOrResetIdentityUseCase extends AccountUseCase<void, RecoverOrResetIdentityParams> {
  constructor(
    private readonly restore: RestorePrivateKeyUseCase,
    private readonly reset: ResetIdentityUseCase,
    private readonly safeguards: Pick<AccountSafeguards, 'rememberKeyBackup'>,
  ) {
    super()
  }

  protected async execute({
    action,
    password,
    lossConfirmed,
  }: RecoverOrResetIdentityParams): Promise<Result<void>> {
    if (password.trim() === '') return failed(new ValidationFailure('warnings.password_required'))
    const accountId = AccountContext.currentId
    const result =
      action === 'reset'
        ? await this.reset.call(accountId, { password, lossConfirmed })
        : await this.restore.call(accountId, { password })
    // A failure is ignored, because this is only a cached copy of what the service knows.
    if (result.ok) await this.safeguards.rememberKeyBackup(accountId, true)
    return result
  }
}

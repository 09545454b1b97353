import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { BackupPassword } from '@/domain/keys/backup_password'
import { IdentityChangeUseCase } from './identity_change_use_case'

export interface ResetIdentityParams {
  /** Protects the backup of the new key. */
  readonly password: string
  /** The user knows that messages for the old key can no longer be read. */
  readonly lossConfirmed: boolean
}

/** Gives the account a new key if the present one cannot be restored. */
export class ResetIdentityUseCase extends IdentityChangeUseCase<void, ResetIdentityParams> {
  protected async change(
    accountId: string,
    { password, lossConfirmed }: ResetIdentityParams,
  ): Promise<Result<void>> {
    if (!lossConfirmed) return failed(new ValidationFailure('errors.identity.reset_not_confirmed'))
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    return this.registeredKey.renew(accountId, password)
  }
}

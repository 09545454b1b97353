import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { BackupPassword } from '@/domain/keys/backup_password'
import { IdentityChangeUseCase } from './identity_change_use_case'

export interface ChangeE2EEKeyParams {
  /** Protects the backup of the new key. */
  readonly password: string
}

/** Replaces the account's key at the user's wish. Old messages stay readable on this device. */
export class ChangeE2EEKeyUseCase extends IdentityChangeUseCase<void, ChangeE2EEKeyParams> {
  protected async change(accountId: string, { password }: ChangeE2EEKeyParams): Promise<Result<void>> {
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    // Fails if another device has changed the key: that key would lose its only backup.
    const old = await this.registeredKey.confirm(accountId)
    return old.ok ? this.registeredKey.renew(accountId, password) : old
  }
}

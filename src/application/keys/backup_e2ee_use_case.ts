import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { BackupPassword } from '@/domain/keys/backup_password'
import { IdentityChangeUseCase } from './identity_change_use_case'

export interface BackupE2eeUseCaseParams {
  readonly password: string
}

/** Creates a backup of the present key. An existing backup is replaced, which changes its password. */
export class BackupE2eeUseCase extends IdentityChangeUseCase<void, BackupE2eeUseCaseParams> {
  protected async change(accountId: string, { password }: BackupE2eeUseCaseParams): Promise<Result<void>> {
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    const keyPair = await this.registeredKey.confirm(accountId)
    return keyPair.ok ? this.registeredKey.backUp(accountId, keyPair.value, password) : keyPair
  }
}

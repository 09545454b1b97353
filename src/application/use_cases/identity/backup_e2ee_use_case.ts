/*
 * Backs up the key pair that this device holds, under a password that must first pass the rules of
 * BackupPassword. RegisteredKey does the rest: it encrypts the private key, confirms that the pair
 * is the registered one, and only then replaces the backup.
 */
import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import type { IdentityRepository } from '@/domain/repositories/identity_repository'
import { BackupPassword } from '@/domain/value_objects/backup_password'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface BackupE2eeUseCaseParams {
  readonly password: string
}

/** Makes a backup of the present key, or gives the one there is another password. */
export class BackupE2eeUseCase extends IdentityChangeUseCase<void, BackupE2eeUseCaseParams> {
  constructor(
    private readonly identities: IdentityRepository,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(accountId: string, { password }: BackupE2eeUseCaseParams): Promise<Result<void>> {
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    const keyPair = await this.identities.getLocalKeyPair(accountId)
    if (!keyPair.ok) return keyPair
    // The read has succeeded here but found no pair. No new one is made, as it would not be the
    // registered key.
    if (!keyPair.value) return failed(new ValidationFailure('Local key pair not found for backup.'))
    return this.registeredKey.backUp(accountId, keyPair.value, password)
  }
}

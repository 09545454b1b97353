import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { BackupPassword } from '@/domain/keys/backup_password'
import type { CryptoService } from '@/domain/keys/crypto_service'
import { attempt } from './attempt'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface ChangeE2EEKeyParams {
  /** Protects the backup of the new key. */
  readonly password: string
}

/** Replaces the account's key at the user's wish. Old messages stay readable on this device. */
export class ChangeE2EEKeyUseCase extends IdentityChangeUseCase<void, ChangeE2EEKeyParams> {
  constructor(
    private readonly crypto: CryptoService,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(accountId: string, { password }: ChangeE2EEKeyParams): Promise<Result<void>> {
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    // A newer key from another device would lose its only backup.
    const old = await this.registeredKey.confirm(accountId)
    if (!old.ok) return old

    const fresh = await attempt('Failed to change E2EE key', async () => {
      const keyPair = await this.crypto.generateKeyPair()
      return { keyPair, backup: await this.crypto.encryptPrivateKeyForBackup(keyPair.privateKey, password) }
    })
    if (!fresh.ok) return fresh
    const { keyPair, backup } = fresh.value
    return this.registeredKey.replace(accountId, keyPair, backup)
  }
}

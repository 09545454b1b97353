import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { BackupPassword } from '@/domain/keys/backup_password'
import type { CryptoService } from '@/domain/keys/crypto_service'
import { attempt } from './attempt'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface ResetIdentityParams {
  /** Protects the backup of the new key. */
  readonly password: string
  /** The user knows that messages for the old key can no longer be read. */
  readonly lossConfirmed: boolean
}

/** A new key for an account whose present one is out of reach. */
export class ResetIdentityUseCase extends IdentityChangeUseCase<void, ResetIdentityParams> {
  constructor(
    private readonly crypto: CryptoService,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(
    accountId: string,
    { password, lossConfirmed }: ResetIdentityParams,
  ): Promise<Result<void>> {
    if (!lossConfirmed) return failed(new ValidationFailure('errors.identity.reset_not_confirmed'))
    const { violationKey } = new BackupPassword(password)
    if (violationKey) return failed(new ValidationFailure(violationKey))
    const fresh = await attempt('Failed to generate new key pair', () => this.crypto.generateKeyPair())
    if (!fresh.ok) return fresh
    const backup = await attempt('Failed to encrypt private key for backup', () =>
      this.crypto.encryptPrivateKeyForBackup(fresh.value.privateKey, password),
    )
    if (!backup.ok) return backup
    return this.registeredKey.replace(accountId, fresh.value, backup.value)
  }
}

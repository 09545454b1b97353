import {
  CryptoCorruptedFailure,
  CryptoKeyMismatchFailure,
  type Failure,
  ServerFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { inOtherDigits } from '@/core/formats/other_digits'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import type { CryptoService } from '@/domain/keys/crypto_service'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface RestorePrivateKeyParams {
  readonly password: string
}

/** Decrypts the service's backup of the account's key, and stores the key on this device. */
export class RestorePrivateKeyUseCase extends IdentityChangeUseCase<void, RestorePrivateKeyParams> {
  constructor(
    private readonly identities: IdentityRepository,
    private readonly crypto: CryptoService,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(accountId: string, { password }: RestorePrivateKeyParams): Promise<Result<void>> {
    if (password.trim() === '') return failed(new ValidationFailure('warnings.password_required'))
    // Requested each time, because the key may have been replaced since an earlier request.
    const identity = await this.identities.getRemoteIdentity()
    if (!identity.ok) return identity
    const backup = identity.value?.backup
    if (!backup) return failed(new ServerFailure('errors.identity.no_backup'))

    const opened = await this.open(backup, password)
    if (!opened.ok) return opened
    const kept = await this.identities.keepPrivateKey(accountId, opened.value)
    if (!kept.ok) return kept
    const confirmed = await this.registeredKey.confirm(accountId)
    if (!confirmed.ok) {
      const isOtherKey = confirmed.failure instanceof CryptoKeyMismatchFailure
      return isOtherKey
        ? failed(new CryptoKeyMismatchFailure('errors.identity.recovered_key_mismatch'))
        : confirmed
    }
    if (this.crypto.backupNeedsKdfUpgrade(backup)) {
      // The key is restored already, so a failure is ignored: the next restore tries again to renew the backup.
      await this.registeredKey.backUp(accountId, confirmed.value, opened.value.password)
    }
    return success()
  }

  private async open(
    backup: IdentityPrivateKey,
    typed: string,
  ): Promise<Result<{ privateKey: string; publicKey: string; password: string }>> {
    let failure: Failure = new CryptoKeyMismatchFailure()
    // In a hidden password, users cannot see whether they type Persian or Latin digits.
    for (const password of new Set([typed, inOtherDigits(typed)])) {
      try {
        const privateKey = await this.crypto.decryptPrivateKeyFromBackup(backup, password)
        return success({ privateKey, publicKey: await this.crypto.derivePublicKey(privateKey), password })
      } catch (error) {
        failure = explain(error)
        if (!(failure instanceof CryptoKeyMismatchFailure)) break
      }
    }
    return failed(failure)
  }
}

function explain(error: unknown): Failure {
  if (error instanceof CryptoKeyMismatchException) return new CryptoKeyMismatchFailure()
  if (error instanceof CryptoCorruptedException) return new CryptoCorruptedFailure()
  return new ServerFailure('errors.identity.restore_failed')
}

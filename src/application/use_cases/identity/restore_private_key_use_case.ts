/*
 * Brings the account's key back to this device from the backup at the service. The backup is
 * fetched and decrypted with the password, and the key found in it must match the registered one
 * before RegisteredKey stores it. Until that last step nothing is changed on the device, so an
 * earlier failure leaves its present key alone. An outdated backup is renewed afterwards with the
 * same password.
 */
import {
  CryptoCorruptedFailure,
  CryptoKeyMismatchFailure,
  type Failure,
  ServerFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { E2eKeyPair } from '@/domain/entities/identity/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/entities/identity/identity_private_key'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/ports/crypto_exception'
import type { CryptoService } from '@/domain/ports/crypto_service'
import type { IdentityRepository } from '@/domain/repositories/identity_repository'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

export interface RestorePrivateKeyParams {
  readonly password: string
}

/** Opens the service's backup of the account's key and brings the key to this device. */
export class RestorePrivateKeyUseCase extends IdentityChangeUseCase<void, RestorePrivateKeyParams> {
  constructor(
    private readonly identities: IdentityRepository,
    private readonly crypto: CryptoService,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(accountId: string, { password }: RestorePrivateKeyParams): Promise<Result<void>> {
    // Only blank passwords are turned away; the rules for new backup passwords are not applied
    // here.
    if (password.trim() === '') return failed(new ValidationFailure('warnings.password_required'))
    // Read anew each time: a backup that was fetched earlier may be that of a key which has been replaced since.
    const identity = await this.identities.getRemoteIdentity()
    if (!identity.ok) return identity
    const backup = identity.value?.backup
    if (!backup) return failed(new ServerFailure('errors.identity.no_backup'))

    const opened = await this.open(backup, password)
    if (!opened.ok) return opened
    const version = await this.registeredKey.findVersion(accountId, opened.value.publicKey)
    if (!version.ok) return version
    // A backup that opens may still hold a key that is no longer registered; adopting it would
    // leave the device with another key than the service.
    if (version.value === null) {
      return failed(new CryptoKeyMismatchFailure('errors.identity.recovered_key_mismatch'))
    }
    // The opened pair has no version, so it takes the registered one. With version 3 here, a later
    // replacement of the key counts on to at least 4.
    const keyPair = { ...opened.value, version: version.value }
    const adopted = await this.registeredKey.adopt(accountId, keyPair)
    if (adopted.ok && this.crypto.backupNeedsKdfUpgrade(backup)) {
      // The key is here already; a backup that stays as it was is tried again with the next restore.
      await this.registeredKey.backUp(accountId, keyPair, password)
    }
    return adopted
  }

  private async open(
    backup: IdentityPrivateKey,
    password: string,
  ): Promise<Result<Omit<E2eKeyPair, 'version'>>> {
    try {
      const privateKey = await this.crypto.decryptPrivateKeyFromBackup(backup, password)
      // The public key is derived from the opened private key, so the comparison in change rests
      // on what was really decrypted.
      return success({ privateKey, publicKey: await this.crypto.derivePublicKey(privateKey) })
    } catch (error) {
      return failed(explain(error))
    }
  }
}

/**
 * Keeps the two known crypto errors apart for the caller; anything else becomes a general restore
 * failure.
 */
function explain(error: unknown): Failure {
  if (error instanceof CryptoKeyMismatchException) return new CryptoKeyMismatchFailure()
  if (error instanceof CryptoCorruptedException) return new CryptoCorruptedFailure()
  return new ServerFailure('errors.identity.restore_failed')
}

import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { type Result, success, valueOr } from '@/core/errors/result'
import type { CryptoService } from '@/domain/keys/crypto_service'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import { attempt } from './attempt'
import { IdentityChangeUseCase } from './identity_change_use_case'
import type { RegisteredKey } from './registered_key'

/**
 * Creates and registers the account's first key pair, or completes an earlier attempt. Returns at once if the key is
 * known to be registered. A `CryptoKeyMismatchFailure` means that this device does not have the registered key.
 */
export class GenerateAndRegisterIdentityUseCase extends IdentityChangeUseCase<E2eKeyPair> {
  constructor(
    private readonly identities: IdentityRepository,
    private readonly crypto: CryptoService,
    registeredKey: RegisteredKey,
  ) {
    super(registeredKey)
  }

  protected async change(accountId: string): Promise<Result<E2eKeyPair>> {
    const local = await this.identities.getLocalKeyPair(accountId)
    // A key that cannot be read at the moment must not be replaced.
    if (!local.ok) return local
    const isSynced = valueOr(await this.identities.getSyncStatus(accountId), false)
    if (!local.value) return this.generate(accountId, isSynced)
    if (isSynced) return success(local.value)
    return (await this.compareWithService(accountId)) ?? this.register(accountId, local.value)
  }

  private async generate(accountId: string, hadKeyPair: boolean): Promise<Result<E2eKeyPair>> {
    // Only an account that has never had a key gets one here. A missing key might still be restored.
    const identity = await this.identities.getRemoteIdentity()
    if (!identity.ok) return identity
    if (identity.value || hadKeyPair) return this.registeredKey.confirm(accountId)
    const generated = await attempt('Crypto Engine Error', () => this.crypto.generateKeyPair())
    if (!generated.ok) return generated
    const saved = await this.identities.saveLocalKeyPair(accountId, generated.value, { isSynced: false })
    return saved.ok ? this.register(accountId, generated.value) : saved
  }

  private async register(accountId: string, keyPair: E2eKeyPair): Promise<Result<E2eKeyPair>> {
    const created = await this.identities.createUserIdentity(keyPair.publicKey)
    // The key may be registered although the answer was lost, or another device may have registered one first.
    if (!created.ok) return (await this.compareWithService(accountId)) ?? created
    // If this cannot be stored, the next start compares the keys again.
    await this.registeredKey.adopt(accountId, keyPair)
    return success(keyPair)
  }

  /** Returns the registered pair, or a `CryptoKeyMismatchFailure` if this device lacks it; null if that is unknown. */
  private async compareWithService(accountId: string): Promise<Result<E2eKeyPair> | null> {
    const confirmed = await this.registeredKey.confirm(accountId)
    return confirmed.ok || confirmed.failure instanceof CryptoKeyMismatchFailure ? confirmed : null
  }
}

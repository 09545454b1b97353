import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { forAccount } from '@/core/context/account_context'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, mapResult, type Result, success, valueOr } from '@/core/errors/result'
import type { CryptoService } from '@/domain/keys/crypto_service'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { equalValues } from '@/platform/state_holders/equal_values'
import { attempt } from './attempt'

/** The key that the service holds for an account, and this device's copy of it. */
export class RegisteredKey {
  private readonly queues = new Map<string, AsyncMutex>()

  constructor(
    private readonly identities: IdentityRepository,
    private readonly crypto: CryptoService,
    private readonly events: DomainEventPublisher,
  ) {}

  /**
   * Changes of one account's key run one after another: else a backup of the old key that is still being made would
   * replace the only backup of the new one.
   */
  inTurn<T>(accountId: string, change: () => Promise<T>): Promise<T> {
    const queue = this.queues.get(accountId) ?? new AsyncMutex()
    this.queues.set(accountId, queue)
    return queue.synchronized(change)
  }

  /**
   * Makes the registered pair the account's own on this device, under the version that the service gave it. The
   * device may hold it without knowing that it was registered: the answer to the change was lost. Fails with a
   * mismatch when the key was made elsewhere; the next start then asks again.
   */
  async confirm(accountId: string): Promise<Result<E2eKeyPair>> {
    const registered = await this.identities.getRemotePublicKey(accountId)
    if (!registered.ok) return registered
    const privateKey = await this.identities.findPrivateKey(accountId, registered.value.publicKey)
    if (!privateKey.ok) return privateKey
    if (privateKey.value !== null) {
      return this.adopt(accountId, { ...registered.value, privateKey: privateKey.value })
    }
    await this.identities.updateSyncStatus(accountId, false)
    return failed(new CryptoKeyMismatchFailure())
  }

  /** Records that the service holds the pair under this version. */
  async adopt(accountId: string, keyPair: E2eKeyPair): Promise<Result<E2eKeyPair>> {
    const present = valueOr(await this.identities.getLocalKeyPair(accountId), null)
    const isSynced = valueOr(await this.identities.getSyncStatus(accountId), false)
    if (isSynced && equalValues(present, keyPair)) return success(keyPair)
    const saved = await this.identities.saveLocalKeyPair(accountId, keyPair, { isSynced: true })
    if (!saved.ok) return saved
    this.events.publish(new MyKeyRotatedDomainEvent(accountId))
    return success(keyPair)
  }

  /** Whether the service has a backup of it. */
  async hasBackup(accountId: string): Promise<Result<boolean>> {
    const identity = await forAccount(accountId, this.identities).getRemoteIdentity()
    return mapResult(identity, (found) => Boolean(found?.backup))
  }

  /** Replaces the service's backup by one of this pair, unless the backup there belongs to another key. */
  async backUp(accountId: string, keyPair: E2eKeyPair, password: string): Promise<Result<void>> {
    const backup = await attempt('Encryption failed', () =>
      this.crypto.encryptPrivateKeyForBackup(keyPair.privateKey, password),
    )
    if (!backup.ok) return backup
    // Asked after the slow part: another device may have changed the key meanwhile.
    const confirmed = await this.confirm(accountId)
    if (!confirmed.ok) return confirmed
    return confirmed.value.publicKey === keyPair.publicKey
      ? this.identities.updateEncryptedPrivateKey(backup.value)
      : failed(new CryptoKeyMismatchFailure())
  }

  /** Gives the account another key, with a backup under this password. The old key stays readable here. */
  async renew(accountId: string, password: string): Promise<Result<void>> {
    const fresh = await attempt('Failed to make a new key', async () => {
      const keyPair = await this.crypto.generateKeyPair()
      return { keyPair, backup: await this.crypto.encryptPrivateKeyForBackup(keyPair.privateKey, password) }
    })
    return fresh.ok ? this.replace(accountId, fresh.value.keyPair, fresh.value.backup) : fresh
  }

  private async replace(
    accountId: string,
    fresh: E2eKeyPair,
    backup: IdentityPrivateKey,
  ): Promise<Result<void>> {
    // Before the service hears of it: from then on, messages may come that open with nothing else.
    const kept = await this.identities.keepPrivateKey(accountId, fresh)
    if (!kept.ok) return kept
    const changed = await this.identities.changeKey(fresh.publicKey, backup)
    const confirmed = await this.confirm(accountId)
    // The answer alone may have been lost.
    if (confirmed.ok && confirmed.value.publicKey === fresh.publicKey) return success()
    const isReplacedAgain =
      changed.ok && !confirmed.ok && confirmed.failure instanceof CryptoKeyMismatchFailure
    // Should only the confirmation be missing, the next start makes up for it.
    return isReplacedAgain ? confirmed : changed
  }
}

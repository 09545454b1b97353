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
   * Runs the changes of an account's key one after another. Otherwise, a backup of the old key that is still being made
   * could replace the only backup of the new one.
   */
  inTurn<T>(accountId: string, change: () => Promise<T>): Promise<T> {
    const queue = this.queues.get(accountId) ?? new AsyncMutex()
    this.queues.set(accountId, queue)
    return queue.synchronized(change)
  }

  /**
   * Looks for the registered key on this device, and makes it the account's current one, with the service's version.
   * The device may hold the key without knowing that it was registered, if the answer to that was lost. Fails with a
   * `CryptoKeyMismatchFailure` if the device does not have the key; the next start then asks again.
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

  /** Whether the service has a backup of the account's key. */
  async hasBackup(accountId: string): Promise<Result<boolean>> {
    const identity = await forAccount(accountId, this.identities).getRemoteIdentity()
    return mapResult(identity, (found) => Boolean(found?.backup))
  }

  /** Replaces the backup at the service with one of this pair. Fails if another key is registered by now. */
  async backUp(accountId: string, keyPair: E2eKeyPair, password: string): Promise<Result<void>> {
    const backup = await attempt('Encryption failed', () =>
      this.crypto.encryptPrivateKeyForBackup(keyPair.privateKey, password),
    )
    if (!backup.ok) return backup
    // Checked after the slow encryption, because another device may have changed the key meanwhile.
    const confirmed = await this.confirm(accountId)
    if (!confirmed.ok) return confirmed
    return confirmed.value.publicKey === keyPair.publicKey
      ? this.identities.updateEncryptedPrivateKey(backup.value)
      : failed(new CryptoKeyMismatchFailure())
  }

  /** Gives the account another key, with a backup under this password. This device keeps the old keys that it has. */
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
    // Stored before the service registers the key: from then on, messages may arrive that only this key can decrypt.
    const kept = await this.identities.keepPrivateKey(accountId, fresh)
    if (!kept.ok) return kept
    const changed = await this.identities.changeKey(fresh.publicKey, backup)
    const confirmed = await this.confirm(accountId)
    // The change may have succeeded although its answer was lost.
    if (confirmed.ok && confirmed.value.publicKey === fresh.publicKey) return success()
    const isReplacedAgain =
      changed.ok && !confirmed.ok && confirmed.failure instanceof CryptoKeyMismatchFailure
    // If only the confirmation has failed, this is a success, and the next start confirms the key.
    return isReplacedAgain ? confirmed : changed
  }
}

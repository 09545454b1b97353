import type { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, mapResult, type Result, success, valueOr } from '@/core/errors/result'
import { AsyncMutex } from '@/core/helpers/async_mutex'
import type { E2eKeyPair } from '@/domain/entities/identity/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/entities/identity/identity_private_key'
import { MyKeyRotatedDomainEvent } from '@/domain/events/identity/my_key_rotated_domain_event'
import type { CryptoService } from '@/domain/ports/crypto_service'
import type { IdentityRepository } from '@/domain/repositories/identity_repository'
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

  /** The version of the account's registered key; null when that is another one than the given. */
  async findVersion(accountId: string, publicKey: string): Promise<Result<number | null>> {
    const registered = await this.identities.getRemotePublicKey(accountId)
    return mapResult(registered, (key) => (key.publicKey === publicKey ? key.version : null))
  }

  /** Fails with a mismatch when the service holds another key than this device; the next start then asks again. */
  async confirm(accountId: string, { publicKey }: E2eKeyPair): Promise<Result<void>> {
    const version = await this.findVersion(accountId, publicKey)
    if (!version.ok) return version
    const isRegistered = version.value !== null
    await this.identities.updateSyncStatus(accountId, isRegistered)
    return isRegistered ? success() : failed(new CryptoKeyMismatchFailure())
  }

  /** Replaces the service's backup by one of this pair, unless the backup there belongs to another key. */
  async backUp(accountId: string, keyPair: E2eKeyPair, password: string): Promise<Result<void>> {
    const backup = await attempt('Encryption failed', () =>
      this.crypto.encryptPrivateKeyForBackup(keyPair.privateKey, password),
    )
    if (!backup.ok) return backup
    // Asked after the slow part: another device may have changed the key meanwhile.
    const confirmed = await this.confirm(accountId, keyPair)
    return confirmed.ok ? this.identities.updateEncryptedPrivateKey(backup.value) : confirmed
  }

  /** Makes the registered pair the account's own on this device. */
  async adopt(accountId: string, keyPair: E2eKeyPair): Promise<Result<void>> {
    const saved = await this.identities.saveLocalKeyPair(accountId, keyPair)
    if (!saved.ok) return saved
    // Should the flag not be stored, the next start compares the keys again.
    await this.identities.updateSyncStatus(accountId, true)
    this.events.publish(new MyKeyRotatedDomainEvent(accountId))
    return saved
  }

  /** Gives the account another key: on the service with its backup first, then here, where the old one stays readable. */
  async replace(
    accountId: string,
    { old, fresh, backup }: { old: E2eKeyPair | null; fresh: E2eKeyPair; backup: IdentityPrivateKey },
  ): Promise<Result<void>> {
    const identity = await this.identities.getRemoteIdentity()
    if (!identity.ok) return identity
    const nextVersion = Math.max(old?.version ?? 0, identity.value?.version ?? 0) + 1
    // Cut off before the new pair is stored here, the device asks at its next start which key is registered.
    const marked = await this.identities.updateSyncStatus(accountId, false)
    if (!marked.ok) return marked
    const changed = await this.identities.changeKey(fresh.publicKey, backup)
    // Asked in any case: the answer alone may have been lost, or another device was faster and took that version.
    const version = valueOr(await this.findVersion(accountId, fresh.publicKey), null)
    if (!changed.ok && version === null) return changed
    return this.adopt(accountId, { ...fresh, version: Math.max(version ?? 0, nextVersion) })
  }
}

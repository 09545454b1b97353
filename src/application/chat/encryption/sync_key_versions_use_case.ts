import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { valueOr } from '@/core/errors/result'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import { pendingRecoverySettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { MessageKeys } from './message_keys'

/**
 * Checks the key versions that a message names. A newer key of the peer is fetched for the next messages. A newer key
 * of the account was created on another device, and the user has to recover it on this one.
 */
export class SyncKeyVersionsUseCase {
  /**
   * For each account: the newest version of its own key according to the service, and the versions that messages have
   * claimed. Once the service has answered, a claim is not checked again, because a peer can name any number.
   */
  private readonly probes = new Map<string, { newest: number; readonly claims: Set<number> }>()

  constructor(
    private readonly keyStore: E2eeKeyStore,
    private readonly identities: IdentityRepository,
    private readonly settings: UserSettingRepository,
    private readonly events: DomainEventPublisher,
  ) {}

  /** Never fails: what cannot be checked now is checked with the next message. */
  async call(
    accountId: string,
    { peerUserId: peerId, myKeyVersion, peerKeyVersion }: MessageKeys,
  ): Promise<void> {
    const mine = valueOr(await this.keyStore.myKeyVersion(accountId), 0)
    const isNewer = myKeyVersion !== null && myKeyVersion > mine
    if (mine > 0 && isNewer) await this.checkForRemoteRotation(accountId, myKeyVersion, mine)
    const wanted = peerKeyVersion ?? 1
    const options = { fetchWhenUnknown: true }
    const fetched = await this.keyStore.ensurePeerVersionAtLeast(accountId, peerId, wanted, options)
    if (!fetched.ok || !fetched.value) return
    this.events.publish(new PeerKeyUpdatedDomainEvent(accountId, peerId, fetched.value.version))
  }

  clearAccount(accountId: string): void {
    this.probes.delete(accountId)
  }

  private async checkForRemoteRotation(accountId: string, version: number, mine: number): Promise<void> {
    const probe = this.probes.get(accountId) ?? { newest: 0, claims: new Set() }
    this.probes.set(accountId, probe)
    if (version <= probe.newest || probe.claims.has(version)) return
    probe.claims.add(version)
    if (valueOr(await this.identities.getHistoricalPrivateKey(accountId, version), null) !== null) return
    const remote = valueOr(await this.keyStore.remoteIdentity(accountId, { forceRefresh: true }), null)
    if (!remote) {
      // The service has not answered, or has no key of the account: the next message asks again.
      probe.claims.delete(version)
      return
    }
    probe.newest = remote.version
    if (mine >= remote.version) return
    const versions = { remoteKeyVersion: remote.version, localKeyVersion: mine }
    await this.settings.upsert({
      accountId,
      key: pendingRecoverySettingKey,
      value: JSON.stringify(versions),
    })
    this.events.publish(new IdentityRecoveryRequiredDomainEvent(accountId))
  }
}

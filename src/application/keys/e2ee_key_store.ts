import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { mapResult, type Result } from '@/core/errors/result'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import type { RemoteIdentity } from '@/domain/keys/remote_identity'
import { OwnKeys } from './own_keys'
import { PeerKeys } from './peer_keys'

interface AccountKeys {
  own: OwnKeys
  readonly peers: Map<string, PeerKeys>
}

/**
 * Caches all keys that conversations need, for each signed-in account. A key that is not cached yet is read from the
 * device. If a peer's key is not there either, it is requested from the service.
 */
export class E2eeKeyStore {
  private readonly accounts = new Map<string, AccountKeys>()

  /** The subscriptions are never ended, because this object lives as long as the application. */
  constructor(
    private readonly identities: IdentityRepository,
    events: DomainEventStream,
  ) {
    events.on(MyKeyRotatedDomainEvent).subscribe(({ forUserId }) => {
      const account = this.accounts.get(forUserId)
      if (account) account.own = account.own.afterChange()
    })
    events.on(PeerKeyUpdatedDomainEvent).subscribe(({ forUserId, peerUserId, version }) => {
      this.accounts.get(forUserId)?.peers.get(peerUserId)?.announce(version)
    })
  }

  myKeyPair(accountId: string): Promise<Result<E2eKeyPair | null>> {
    return this.own(accountId).keyPair()
  }

  requireMyKeyPair(accountId: string): Promise<Result<E2eKeyPair>> {
    return this.own(accountId).requireKeyPair()
  }

  /** 0 when there is no key pair. */
  async myKeyVersion(accountId: string): Promise<Result<number>> {
    return mapResult(await this.myKeyPair(accountId), (pair) => pair?.version ?? 0)
  }

  /** Returns the private key of the given version, or the present one if none is given. */
  myPrivateKey(
    accountId: string,
    version?: number,
    options?: { localOnly?: boolean },
  ): Promise<Result<string>> {
    return this.own(accountId).privateKey(version, options)
  }

  /** Null when the service has no identity of the account. */
  remoteIdentity(accountId: string, { forceRefresh = false } = {}): Promise<Result<RemoteIdentity | null>> {
    return this.own(accountId).remoteIdentity(forceRefresh)
  }

  peerLatest(
    accountId: string,
    peerUserId: string,
    { forceRefresh = false, localOnly = false } = {},
  ): Promise<Result<PublicKeyRecord>> {
    return this.peer(accountId, peerUserId).latest({ forceRefresh, localOnly })
  }

  peerPublicKeyAtVersion(
    accountId: string,
    peerUserId: string,
    version: number,
    { localOnly = false } = {},
  ): Promise<Result<string>> {
    return this.peer(accountId, peerUserId).atVersion(version, localOnly)
  }

  /** Fetches the peer's latest key if the known one is older. Returns the fetched key; null if there was no request. */
  ensurePeerVersionAtLeast(
    accountId: string,
    peerUserId: string,
    minimum: number,
    { fetchWhenUnknown = false } = {},
  ): Promise<Result<PublicKeyRecord | null>> {
    return this.peer(accountId, peerUserId).ensureVersionAtLeast(minimum, fetchWhenUnknown)
  }

  clearAccount(accountId: string): void {
    this.accounts.delete(accountId)
  }

  private own(accountId: string): OwnKeys {
    return this.account(accountId).own
  }

  private peer(accountId: string, peerUserId: string): PeerKeys {
    const { peers } = this.account(accountId)
    const known = peers.get(peerUserId)
    if (known) return known
    const peer = new PeerKeys(this.identities, accountId, peerUserId)
    peers.set(peerUserId, peer)
    return peer
  }

  private account(accountId: string): AccountKeys {
    const known = this.accounts.get(accountId)
    if (known) return known
    const account = { own: new OwnKeys(this.identities, accountId), peers: new Map() }
    this.accounts.set(accountId, account)
    return account
  }
}

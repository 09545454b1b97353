import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { CryptoKeyMismatchFailure, ValidationFailure } from '@/core/errors/failure'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { GetSharedSecretParams, GetSharedSecretUseCase } from './get_shared_secret_use_case'
import { type MessageKeys, newestKeys } from './message_keys'

/**
 * Finds the secret that opens a stored message. Tries the keys that the message names, then the newest ones on this
 * device, then the peer's newest one from the service.
 */
export class ReadMessageSecretResolver {
  /** By account and peer: the secret for the peer's newest key from the service, fetched once until the key changes. */
  private readonly refreshed = new Map<string, Map<string, Promise<string | null>>>()

  constructor(
    private readonly secrets: Pick<GetSharedSecretUseCase, 'call'>,
    events: DomainEventStream,
  ) {
    events
      .on(PeerKeyUpdatedDomainEvent)
      .subscribe(({ forUserId, peerUserId }) => this.refreshed.get(forUserId)?.delete(peerUserId))
  }

  /** Calls `attempt` with one secret after another until it returns true. Returns false if none was the right one. */
  async readWithCandidates(
    accountId: string,
    keys: MessageKeys,
    attempt: (secret: string) => Promise<boolean>,
    { localOnly = false } = {},
  ): Promise<boolean> {
    const tried = new Set<string>()
    const newest = newestKeys(keys.peerUserId)
    const isNamed = keys.myKeyVersion !== null || keys.peerKeyVersion !== null
    for (const candidate of isNamed ? [keys, newest] : [newest]) {
      const secret = await this.find(accountId, { ...candidate, localOnly })
      if (secret === null || tried.has(secret)) continue
      tried.add(secret)
      if (await attempt(secret)) return true
    }
    if (localOnly) return false
    const fetched = await this.fetch(accountId, newest)
    return fetched !== null && !tried.has(fetched) && attempt(fetched)
  }

  clearAccount(accountId: string): void {
    this.refreshed.delete(accountId)
  }

  private async find(accountId: string, params: GetSharedSecretParams): Promise<string | null> {
    const found = await this.secrets.call(accountId, params)
    return found.ok ? found.value.secret : null
  }

  private fetch(accountId: string, newest: MessageKeys): Promise<string | null> {
    const refreshed = this.refreshed.get(accountId) ?? new Map<string, Promise<string | null>>()
    this.refreshed.set(accountId, refreshed)
    const fetch = async () => {
      const fetched = await this.secrets.call(accountId, { ...newest, forceRefresh: true })
      if (fetched.ok) return fetched.value.secret
      const { failure } = fetched
      const isAnswer = failure instanceof ValidationFailure || failure instanceof CryptoKeyMismatchFailure
      // The service cannot be reached or is busy: the next call asks again.
      if (!isAnswer) refreshed.delete(newest.peerUserId)
      return null
    }
    const fetching = refreshed.get(newest.peerUserId) ?? fetch()
    refreshed.set(newest.peerUserId, fetching)
    return fetching
  }
}

import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { CryptoKeyMismatchFailure, ValidationFailure } from '@/core/errors/failure'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { GetSharedSecretParams, GetSharedSecretUseCase } from './get_shared_secret_use_case'
import { type MessageKeys, newestKeys } from './message_keys'

/**
 * Finds the secret that opens what is stored: with the keys that it names, then with the newest ones known here, then
 * with the newest one that the service has.
 */
export class ReadMessageSecretResolver {
  /** What each account's peers have as newest key by the word of the service, which is asked once until that changes. */
  private readonly refreshed = new Map<string, Map<string, Promise<string | null>>>()

  constructor(
    private readonly secrets: Pick<GetSharedSecretUseCase, 'call'>,
    events: DomainEventStream,
  ) {
    events
      .on(PeerKeyUpdatedDomainEvent)
      .subscribe(({ forUserId, peerUserId }) => this.refreshed.get(forUserId)?.delete(peerUserId))
  }

  /** Hands one secret after another to `attempt` until it answers true; false when none was the right one. */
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
      // Nobody was reached, or the service is busy: the next reader asks again.
      if (!isAnswer) refreshed.delete(newest.peerUserId)
      return null
    }
    const fetching = refreshed.get(newest.peerUserId) ?? fetch()
    refreshed.set(newest.peerUserId, fetching)
    return fetching
  }
}

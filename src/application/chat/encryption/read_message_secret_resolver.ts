import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { type Failure, mayPass, StorageFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { GetSharedSecretUseCase, SharedSecret } from './get_shared_secret_use_case'
import { type MessageKeys, newestKeys } from './message_keys'

/**
 * Finds the secret that opens a stored message. Tries the keys that the message names, then the newest ones on this
 * device, then the peer's newest one from the service.
 */
export class ReadMessageSecretResolver {
  /** By account and peer: the secret for the peer's newest key from the service, fetched once until the key changes. */
  private readonly refreshed = new Map<string, Map<string, Promise<Result<SharedSecret>>>>()

  constructor(
    private readonly secrets: Pick<GetSharedSecretUseCase, 'call'>,
    events: DomainEventStream,
  ) {
    events
      .on(PeerKeyUpdatedDomainEvent)
      .subscribe(({ forUserId, peerUserId }) => this.refreshed.get(forUserId)?.delete(peerUserId))
  }

  /**
   * Calls `attempt` with one secret after another until it returns true. Returns false if the right secret may still be
   * found later: the service could not be asked for a key, or was not to be.
   */
  async readWithCandidates(
    accountId: string,
    keys: MessageKeys,
    attempt: (secret: string) => Promise<boolean>,
    { localOnly = false } = {},
  ): Promise<boolean> {
    const tried = new Set<string>()
    let isSettled = !localOnly
    for await (const found of this.candidates(accountId, keys, localOnly)) {
      if (!found.ok) {
        isSettled &&= isAnswer(found.failure)
      } else if (!tried.has(found.value.secret)) {
        tried.add(found.value.secret)
        if (await attempt(found.value.secret)) return true
      }
    }
    return isSettled
  }

  clearAccount(accountId: string): void {
    this.refreshed.delete(accountId)
  }

  private async *candidates(
    accountId: string,
    keys: MessageKeys,
    localOnly: boolean,
  ): AsyncGenerator<Result<SharedSecret>> {
    const newest = newestKeys(keys.peerUserId)
    const isNamed = keys.myKeyVersion !== null || keys.peerKeyVersion !== null
    if (isNamed) yield this.secrets.call(accountId, { ...keys, localOnly })
    yield this.secrets.call(accountId, { ...newest, localOnly })
    if (!localOnly) yield this.fetch(accountId, newest)
  }

  private fetch(accountId: string, newest: MessageKeys): Promise<Result<SharedSecret>> {
    const refreshed = this.refreshed.get(accountId) ?? new Map<string, Promise<Result<SharedSecret>>>()
    this.refreshed.set(accountId, refreshed)
    const fetch = async () => {
      const fetched = await this.secrets.call(accountId, { ...newest, forceRefresh: true })
      // For example, the service cannot be reached or is busy: the next call asks again.
      if (!fetched.ok && !isAnswer(fetched.failure)) refreshed.delete(newest.peerUserId)
      return fetched
    }
    const fetching = refreshed.get(newest.peerUserId) ?? fetch()
    refreshed.set(newest.peerUserId, fetching)
    return fetching
  }
}

/** Whether it is known now that there is no such key for this account. */
const isAnswer = (failure: Failure) => !mayPass(failure) && !(failure instanceof StorageFailure)

import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { AccountContext } from '@/core/context/account_context'
import { type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { UserState } from '@/domain/presence/user_state'
import type { UserStateRepository } from '@/domain/presence/user_state_repository'

/**
 * Requests what the service knows of users, such as their presence and blocks. If a user has a newer key, fetches it,
 * too.
 */
export class GetUserStatesUseCase extends AccountUseCase<UserState[], readonly string[]> {
  constructor(
    private readonly states: UserStateRepository,
    private readonly keyStore: E2eeKeyStore,
    private readonly events: DomainEventPublisher,
  ) {
    super()
  }

  protected async execute(userIds: readonly string[]): Promise<Result<UserState[]>> {
    const wanted = [...new Set(userIds)]
    if (wanted.length === 0) return success([])
    const read = await this.states.getStates(wanted)
    if (!read.ok) return read
    const states = read.value.filter(({ userId }) => wanted.includes(userId))
    await Promise.all(states.map((state) => this.updateKey(state)))
    return success(states)
  }

  /** Fetches a newer key at once. Otherwise, the next message could be encrypted for an old one. */
  private async updateKey({ userId, keyVersion }: UserState): Promise<void> {
    if (keyVersion === null) return
    const accountId = AccountContext.currentId
    const updated = await this.keyStore.ensurePeerVersionAtLeast(accountId, userId, keyVersion)
    if (!updated.ok || !updated.value) return
    this.events.publish(new PeerKeyUpdatedDomainEvent(accountId, userId, updated.value.version))
  }
}

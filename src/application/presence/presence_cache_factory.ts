import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { SocketService } from '@/application/socket/socket_auth_coordinator'
import type { SocketSessionManager } from '@/application/socket/socket_session_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { OwnBlockChangedEvent, PeerBlockChangedEvent } from '@/domain/profile/block_changed_events'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { GetUserStatesUseCase } from './get_user_states_use_case'
import { PresenceCacheService } from './presence_cache_service'
import { PresenceWatches } from './presence_watches'

/** Manages what each account knows about other users, and which users it watches. */
export class PresenceCacheFactory implements SocketService {
  private readonly accounts = new Map<string, { cache: PresenceCacheService; watches: PresenceWatches }>()

  constructor(
    private readonly readStates: GetUserStatesUseCase,
    private readonly sessions: SocketSessionManager,
    private readonly network: NetworkAvailability,
    private readonly publisher: DomainEventPublisher,
    private readonly guard: Guard,
    private readonly time: SecureTimeService,
    private readonly settings: UserSettingRepository,
    events: DomainEventStream,
  ) {
    events
      .on(PeerBlockChangedEvent)
      .subscribe(({ forUserId, peerUserId, blocked }) =>
        this.forAccount(forUserId).recordBlock('hasBlockedMe', peerUserId, blocked),
      )
    events
      .on(OwnBlockChangedEvent)
      .subscribe(({ forUserId, peerUserId, blocked }) =>
        this.forAccount(forUserId).recordBlock('iBlockedPeer', peerUserId, blocked),
      )
  }

  forAccount(accountId: string): PresenceCacheService {
    return this.account(accountId).cache
  }

  /** Makes the service report changes of the user's presence. Returns a function that ends this. */
  watch(accountId: string, userId: string): () => void {
    return this.account(accountId).watches.watch(userId.toLowerCase())
  }

  attach(): void {
    this.account(AccountContext.currentId).watches.attach(this.sessions.getOrCreateSession())
  }

  detach(): void {
    this.account(AccountContext.currentId).watches.detach()
  }

  /** Called when the account has signed out. */
  dispose(accountId: string): void {
    this.accounts.get(accountId)?.cache.dispose()
    this.accounts.delete(accountId)
  }

  private account(accountId: string) {
    const known = this.accounts.get(accountId)
    if (known) return known
    const cache = new PresenceCacheService(
      accountId,
      this.readStates,
      this.network,
      this.publisher,
      this.time,
      this.settings,
    )
    const account = { cache, watches: new PresenceWatches(accountId, cache, this.guard) }
    this.accounts.set(accountId, account)
    return account
  }
}

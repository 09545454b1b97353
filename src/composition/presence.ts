import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { E2eeKeyStore } from '@/application/services/e2ee_key_store/e2ee_key_store'
import { VisibleConversation } from '@/application/services/notifications/visible_conversation'
import { ChatPresenceService } from '@/application/services/presence/chat_presence_service'
import { PresenceCacheFactory } from '@/application/services/presence/presence_cache_factory'
import { SocketSessionManager } from '@/application/services/socket/socket_session_manager'
import { GetUserStatesUseCase } from '@/application/use_cases/user_state/get_user_states_use_case'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { UserStateRepository } from '@/domain/repositories/user_state_repository'
import { UserStateRemoteDataSource } from '@/infrastructure/data_sources/remote/user_state_remote_data_source'
import { UserStateRepositoryImpl } from '@/infrastructure/repositories/user_state_repository_impl'
import type { Subsystem } from './subsystem'

/** Who is there: the other users, and this one in which conversation. */
export const presence: Subsystem = {
  register(services) {
    services.addClass(UserStateRemoteDataSource, AppHttpClient)
    services.add(
      UserStateRepository,
      (get) => new UserStateRepositoryImpl(get(UserStateRemoteDataSource), get(Guard)),
    )
    services.addClass(GetUserStatesUseCase, UserStateRepository, E2eeKeyStore, DomainEventPublisher)
    services.addClass(
      PresenceCacheFactory,
      GetUserStatesUseCase,
      SocketSessionManager,
      NetworkAvailability,
      DomainEventPublisher,
      Guard,
      DomainEventStream,
    )
    services.addClass(ChatPresenceService, AuthStateManager)
    services.addClass(VisibleConversation)
  },

  start(get) {
    get(AccountHooks).loggedOut.push((accountId) => get(PresenceCacheFactory).dispose(accountId))
  },
}

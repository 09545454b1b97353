import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { ChatPresenceService } from '@/application/presence/chat_presence_service'
import { GetUserStatesUseCase } from '@/application/presence/get_user_states_use_case'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { SocketSessionManager } from '@/application/socket/socket_session_manager'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { UserStateRepository } from '@/domain/presence/user_state_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { UserStateRemoteDataSource } from '@/infrastructure/presence/user_state_remote_data_source'
import { UserStateRepositoryImpl } from '@/infrastructure/presence/user_state_repository_impl'

/** Knows which other users are online, and which conversation this user is looking at. */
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
      SecureTimeService,
      UserSettingRepository,
      DomainEventStream,
    )
    services.addClass(ChatPresenceService, AuthStateManager)
    services.addClass(VisibleConversation)
  },

  start(get) {
    get(AccountHooks).loggedOut.push((accountId) => get(PresenceCacheFactory).dispose(accountId))
  },
}

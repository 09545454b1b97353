import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { InboxReconciliationStore } from '@/application/abstractions/inbox_reconciliation_store'
import { OrdinaryDeliveryStore } from '@/application/abstractions/ordinary_delivery_store'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { ChangeReplay } from '@/application/services/catching_up/change_replay'
import { ChatMutationSync } from '@/application/services/catching_up/chat_mutation_sync'
import { ConversationHistorySync } from '@/application/services/catching_up/conversation_history_sync'
import { HistoryPages } from '@/application/services/catching_up/history_pages'
import { InboxReconciliation } from '@/application/services/catching_up/inbox_reconciliation'
import { OrdinaryDeliverySync } from '@/application/services/catching_up/ordinary_delivery_sync'
import { PresenceCacheFactory } from '@/application/services/presence/presence_cache_factory'
import { PendingStatusSync } from '@/application/services/sending/pending_status_sync'
import { AccountTurns } from '@/application/services/socket/account_turns'
import { ChatQuestions } from '@/application/services/socket/chat_questions'
import type { SyncServices } from '@/application/services/socket/sync_services'
import { ApplyChatChangesUseCase } from '@/application/use_cases/chat/apply_chat_changes_use_case'
import { DeleteChatUseCase } from '@/application/use_cases/chat/delete_chat_use_case'
import { ReceivedKeyVersions } from '@/application/use_cases/message_encryption/received_key_versions'
import { ReceivedPrivateMessageUseCase } from '@/application/use_cases/private_message/received_private_message_use_case'
import { ReceivedSeenPrivateMessageUseCase } from '@/application/use_cases/private_message/received_seen_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import { SendSuccessMessageUseCase } from '@/application/use_cases/private_message/send_success_message_use_case'
import { Guard } from '@/core/errors/guard'
import { ChatCommandRepository } from '@/domain/repositories/chat_command_repository'
import { ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { ConversationSyncRepository } from '@/domain/repositories/conversation_sync_repository'
import { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { TimedMessageRepository } from '@/domain/repositories/timed_message_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { InboxReconciliationDao } from '@/infrastructure/data_sources/local/database/daos/conversation_list/inbox_reconciliation_dao'
import { OrdinaryDeliveryDao } from '@/infrastructure/data_sources/local/database/daos/delivery/ordinary_delivery_dao'
import { ChatCommandRepositoryImpl } from '@/infrastructure/repositories/chat_command_repository_impl'
import { ChatMutationRepositoryImpl } from '@/infrastructure/repositories/chat_mutation_repository_impl'
import { ConversationSyncRepositoryImpl } from '@/infrastructure/repositories/conversation_sync_repository_impl'
import { PrivateMessageReader } from '@/infrastructure/repositories/private_message_reader'
import { TimedMessageRepositoryImpl } from '@/infrastructure/repositories/timed_message_repository_impl'
import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'
import type { Subsystem } from './subsystem'

/** How this device and the server come to know the same: of conversations, their messages and their changes. */
export const chatSync: Subsystem = {
  register(services) {
    registerStores(services)
    services.addClass(
      ApplyChatChangesUseCase,
      ChatMutationRepository,
      TimedMessageRepository,
      ChatRepository,
      DomainEventPublisher,
    )
    services.addClass(DeleteChatUseCase, ChatMutationRepository, ApplyChatChangesUseCase, ChatMutationSync)
    services.addClass(
      ChangeReplay,
      ChatMutationRepository,
      ApplyChatChangesUseCase,
      ChatQuestions,
      AccountTurns,
    )
    services.add(
      ChatMutationSync,
      (get) =>
        new ChatMutationSync({
          ...common(get),
          commands: get(ChatCommandRepository),
          changes: get(ApplyChatChangesUseCase),
          replay: get(ChangeReplay),
          refreshInbox: (accountId) => get(InboxReconciliation).refresh(accountId),
        }),
    )
    services.add(
      InboxReconciliation,
      (get) =>
        new InboxReconciliation({
          ...common(get),
          store: get(InboxReconciliationStore),
          conversations: get(ConversationSyncRepository),
          settings: get(UserSettingRepository),
          recover: (accountId, peerIds) => get(OrdinaryDeliverySync).recover(accountId, peerIds),
          replay: (accountId, peerIds) => get(ChatMutationSync).replay(accountId, peerIds),
        }),
    )
    services.add(OrdinaryDeliverySync, (get) => {
      const [store, commands] = [get(OrdinaryDeliveryStore), get(ChatCommandRepository)]
      const received = get(ReceivedPrivateMessageUseCase)
      return new OrdinaryDeliverySync({ ...common(get), store, commands, received }, get(DomainEventStream))
    })
    services.add(
      PendingStatusSync,
      (get) =>
        new PendingStatusSync({
          ...common(get),
          messages: get(OutboundMessageRepository),
          conversations: get(ConversationSyncRepository),
          sent: get(SendSuccessMessageUseCase),
          seen: get(ReceivedSeenPrivateMessageUseCase),
        }),
    )
    services.add(
      HistoryPages,
      (get) =>
        new HistoryPages({
          ...common(get),
          conversations: get(ConversationSyncRepository),
          chats: get(ChatRepository),
          keyVersions: get(ReceivedKeyVersions),
        }),
    )
    services.add(
      ConversationHistorySync,
      (get) =>
        new ConversationHistorySync(get(AuthStateManager), {
          ...common(get),
          pages: get(HistoryPages),
          replay: get(ChangeReplay),
          conversations: get(ConversationSyncRepository),
          commands: get(ChatCommandRepository),
          deliveries: get(OrdinaryDeliverySync),
          deliveryStore: get(OrdinaryDeliveryStore),
          seen: get(SendPrivateMessageSeenUseCase),
          presence: get(PresenceCacheFactory),
        }),
    )
  },
}

/** What this device knows of the server's side of each conversation. */
function registerStores(services: ServiceLocator): void {
  services.add(OrdinaryDeliveryStore, (get) => new OrdinaryDeliveryDao(get(AppDatabase)))
  services.add(
    InboxReconciliationStore,
    (get) => new InboxReconciliationDao(get(AppDatabase), get(SecureTimeService)),
  )
  services.add(
    ConversationSyncRepository,
    (get) =>
      new ConversationSyncRepositoryImpl(
        get(AppDatabase),
        get(PrivateMessageReader),
        get(SecureTimeService),
        get(Guard),
      ),
  )
  services.add(
    ChatMutationRepository,
    (get) => new ChatMutationRepositoryImpl(get(AppDatabase), get(SecureTimeService), get(Guard)),
  )
  services.add(
    TimedMessageRepository,
    (get) => new TimedMessageRepositoryImpl(get(AppDatabase), get(SecureTimeService), get(Guard)),
  )
  services.add(
    ChatCommandRepository,
    (get) => new ChatCommandRepositoryImpl(get(AppDatabase), get(SecureTimeService), get(Guard)),
  )
}

const common = (get: Lookup): SyncServices => ({
  questions: get(ChatQuestions),
  turns: get(AccountTurns),
  events: get(DomainEventPublisher),
  accounts: get(AuthStateManager),
  gate: get(EventGateService),
  guard: get(Guard),
})

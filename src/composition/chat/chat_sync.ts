import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ChangeReplay } from '@/application/chat/catching_up/change_replay'
import { ChatMutationSync } from '@/application/chat/catching_up/chat_mutation_sync'
import { ConversationHistorySync } from '@/application/chat/catching_up/conversation_history_sync'
import { HistoryPages } from '@/application/chat/catching_up/history_pages'
import { InboxReconciliation } from '@/application/chat/catching_up/inbox_reconciliation'
import { InboxReconciliationStore } from '@/application/chat/catching_up/inbox_reconciliation_store'
import { OrdinaryDeliveryStore } from '@/application/chat/catching_up/ordinary_delivery_store'
import { OrdinaryDeliverySync } from '@/application/chat/catching_up/ordinary_delivery_sync'
import { ApplyChatChangesUseCase } from '@/application/chat/chats/apply_chat_changes_use_case'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { ReceivedKeyVersions } from '@/application/chat/encryption/received_key_versions'
import { UnsentRecordings } from '@/application/chat/files/unsent_recordings'
import { ReceivedPrivateMessageUseCase } from '@/application/chat/messages/received_private_message_use_case'
import { ReceivedSeenPrivateMessageUseCase } from '@/application/chat/messages/received_seen_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SendSuccessMessageUseCase } from '@/application/chat/messages/send_success_message_use_case'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { PendingStatusSync } from '@/application/chat/sending/pending_status_sync'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { AccountTurns } from '@/application/socket/account_turns'
import { ChatQuestions } from '@/application/socket/chat_questions'
import { EventGateService } from '@/application/socket/event_gate'
import type { SyncServices } from '@/application/socket/sync_services'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { TimedMessageRepository } from '@/domain/chat/messages/timed_message_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { ChatCommandRepositoryImpl } from '@/infrastructure/chat/changes/chat_command_repository_impl'
import { ChatMutationRepositoryImpl } from '@/infrastructure/chat/changes/chat_mutation_repository_impl'
import { InboxReconciliationDao } from '@/infrastructure/chat/chats/inbox_reconciliation_dao'
import { OrdinaryDeliveryDao } from '@/infrastructure/chat/delivery/ordinary_delivery_dao'
import { ConversationSyncRepositoryImpl } from '@/infrastructure/chat/history/conversation_sync_repository_impl'
import { PrivateMessageReader } from '@/infrastructure/chat/messages/private_message_reader'
import { TimedMessageRepositoryImpl } from '@/infrastructure/chat/messages/timed_message_repository_impl'
import { AppDatabase } from '@/infrastructure/database/app_database'
import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

/** Synchronises conversations, their messages and their changes between this device and the server. */
export const chatSync: Subsystem = {
  register(services) {
    registerStores(services)
    services.addClass(ApplyChatChangesUseCase, ChatMutationRepository, TimedMessageRepository)
    services.addClass(
      DeleteChatUseCase,
      ChatMutationRepository,
      UnsentWords,
      UnsentRecordings,
      ChatMutationSync,
    )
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
      const [received, messages] = [get(ReceivedPrivateMessageUseCase), get(PrivateMessageRepository)]
      const services = { ...common(get), store, commands, received, messages }
      return new OrdinaryDeliverySync(services, get(DomainEventStream))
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
          messages: get(PrivateMessageRepository),
          seen: get(SendPrivateMessageSeenUseCase),
          presence: get(PresenceCacheFactory),
        }),
    )
  },
}

/**
 * Registers the stores for the synchronisation, such as those that keep how far this device is in sync with the server.
 */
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

/*
 * Registers the services that bring messages and receipts to the socket. The use cases for sending
 * and retrying have no reference to the queue: they get the event publisher, while the queue gets
 * the event stream. The queue hands its work to the processor, which holds the transport, the
 * cooldowns and the tracker for late confirmations. Queue and tracker both turn to
 * PendingStatusSync for messages whose fate is open. Keys such as SendTransport and the message
 * repositories are looked up but not registered here, so other subsystems have to supply them.
 */
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { SendTransport } from '@/application/abstractions/socket/send_transport'
import { ChatMutationSync } from '@/application/services/catching_up/chat_mutation_sync'
import { PresenceCacheFactory } from '@/application/services/presence/presence_cache_factory'
import { AckTimeoutTracker } from '@/application/services/sending/ack_timeout_tracker'
import { ChatCooldownService } from '@/application/services/sending/chat_cooldown_service'
import { OutboundMessageProcessor } from '@/application/services/sending/outbound_message_processor'
import { OutboundQueue } from '@/application/services/sending/outbound_queue'
import { PendingStatusSync } from '@/application/services/sending/pending_status_sync'
import { ReceiptSender } from '@/application/services/sending/receipt_sender'
import { ChatRequests } from '@/application/services/socket/chat_requests'
import { ApplyChatChangesUseCase } from '@/application/use_cases/chat/apply_chat_changes_use_case'
import { UpsertChatUseCase } from '@/application/use_cases/chat/upsert_chat_use_case'
import { EncryptMessageUseCase } from '@/application/use_cases/message_encryption/encrypt_message_use_case'
import { DeletePrivateMessageUseCase } from '@/application/use_cases/private_message/delete_private_message_use_case'
import { EditPrivateMessageUseCase } from '@/application/use_cases/private_message/edit_private_message_use_case'
import { RetryPrivateMessageUseCase } from '@/application/use_cases/private_message/retry_private_message_use_case'
import { SendPrivateMessageUseCase } from '@/application/use_cases/private_message/send_private_message_use_case'
import { Guard } from '@/core/errors/guard'
import { ChatCooldownRepository } from '@/domain/repositories/chat_cooldown_repository'
import { ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'
import { ConversationSyncRepository } from '@/domain/repositories/conversation_sync_repository'
import { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { SeenReceiptRepository } from '@/domain/repositories/seen_receipt_repository'
import { UserSettingDao } from '@/infrastructure/data_sources/local/database/daos/user_setting_dao'
import { ChatCooldownRepositoryImpl } from '@/infrastructure/repositories/chat_cooldown_repository_impl'
import type { Subsystem } from './subsystem'

/** The way out for messages and receipts. */
export const sending: Subsystem = {
  // Only hands over recipes, so the order of the entries does not matter as long as every key is
  // registered before the first lookup that needs it.
  register(services) {
    // Cooldowns are kept through the DAO for user settings and have no DAO of their own.
    services.add(ChatCooldownRepository, (get) => new ChatCooldownRepositoryImpl(get(UserSettingDao)))
    services.addClass(ChatCooldownService, ChatCooldownRepository, SecureTimeService)
    // The last argument looks up PendingStatusSync only when it is called. Creating the tracker
    // therefore does not create the sync, and the two may depend on each other without a cycle at
    // creation.
    services.add(
      AckTimeoutTracker,
      (get) =>
        new AckTimeoutTracker(
          get(OutboundMessageRepository),
          get(AuthStateManager),
          get(Guard),
          (accountId) => get(PendingStatusSync).ask(accountId),
        ),
    )
    // Takes its dependencies as one object with names, so it needs a factory here instead of a
    // plain list of keys.
    services.add(
      OutboundMessageProcessor,
      (get) =>
        new OutboundMessageProcessor({
          messages: get(OutboundMessageRepository),
          mutations: get(ChatMutationRepository),
          conversations: get(ConversationSyncRepository),
          transport: get(SendTransport),
          presence: get(PresenceCacheFactory),
          cooldowns: get(ChatCooldownService),
          acks: get(AckTimeoutTracker),
          events: get(DomainEventPublisher),
        }),
    )
    // The keys after the class are its dependencies, in the order in which the class takes them. A
    // change to the constructor has to be repeated here.
    services.addClass(
      SendPrivateMessageUseCase,
      PrivateMessageRepository,
      EncryptMessageUseCase,
      AuthStateManager,
      DomainEventPublisher,
      Guard,
    )
    // Unlike sending and editing, a retry gets no EncryptMessageUseCase: it has to work with what
    // the outbound repository already holds.
    services.addClass(
      RetryPrivateMessageUseCase,
      OutboundMessageRepository,
      ChatCooldownService,
      AuthStateManager,
      DomainEventPublisher,
      Guard,
    )
    // Editing, deleting and the outbound processor share the ChatMutationRepository key, so a
    // change to how mutations are stored concerns all three.
    services.addClass(
      EditPrivateMessageUseCase,
      PrivateMessageRepository,
      ChatMutationRepository,
      EncryptMessageUseCase,
      ApplyChatChangesUseCase,
      ChatMutationSync,
      SecureTimeService,
      Guard,
    )
    // Gets the repository of stored messages as well as the outbound one, while sending gets only
    // the former and retrying only the latter.
    services.addClass(
      DeletePrivateMessageUseCase,
      PrivateMessageRepository,
      OutboundMessageRepository,
      ChatMutationRepository,
      ChatRequests,
      ApplyChatChangesUseCase,
      UpsertChatUseCase,
      ChatMutationSync,
      Guard,
    )
    services.add(OutboundQueue, (get) => {
      const [accounts, gate, guard] = [get(AuthStateManager), get(EventGateService), get(Guard)]
      const [messages, processor] = [get(OutboundMessageRepository), get(OutboundMessageProcessor)]
      // Looked up at the time of the call, as for the tracker above, so the queue can be created
      // without the sync.
      const settle = (accountId: string) => get(PendingStatusSync).ask(accountId)
      return new OutboundQueue({ messages, processor, settle, accounts, gate, guard }, get(DomainEventStream))
    })
    // Receipts share the transport, the cooldowns and the event gate with messages, but come from
    // a repository of their own and get no tracker for late confirmations.
    services.add(ReceiptSender, (get) => {
      const [accounts, gate, guard] = [get(AuthStateManager), get(EventGateService), get(Guard)]
      const [receipts, cooldowns] = [get(SeenReceiptRepository), get(ChatCooldownService)]
      const transport = get(SendTransport)
      return new ReceiptSender(
        { receipts, cooldowns, transport, accounts, gate, guard },
        get(DomainEventStream),
      )
    })
  },
}

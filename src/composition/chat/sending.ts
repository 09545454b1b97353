import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ChatMutationSync } from '@/application/chat/catching_up/chat_mutation_sync'
import { EncryptMessageUseCase } from '@/application/chat/encryption/encrypt_message_use_case'
import { ReceiverKeyNews } from '@/application/chat/encryption/receiver_key_news'
import { SealWaitingMessageUseCase } from '@/application/chat/encryption/seal_waiting_message_use_case'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { EditPrivateMessageUseCase } from '@/application/chat/messages/edit_private_message_use_case'
import { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { AckTimeoutTracker } from '@/application/chat/sending/ack_timeout_tracker'
import { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { OutboundMessageProcessor } from '@/application/chat/sending/outbound_message_processor'
import { OutboundQueue } from '@/application/chat/sending/outbound_queue'
import { PendingStatusSync } from '@/application/chat/sending/pending_status_sync'
import { ReceiptSender } from '@/application/chat/sending/receipt_sender'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { ChatRequests } from '@/application/socket/chat_requests'
import { EventGateService } from '@/application/socket/event_gate'
import { SendTransport } from '@/application/socket/send_transport'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatCooldownRepository } from '@/domain/chat/chats/chat_cooldown_repository'
import { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'
import { ChatCooldownRepositoryImpl } from '@/infrastructure/chat/chats/chat_cooldown_repository_impl'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'

/** Sends messages and receipts. */
export const sending: Subsystem = {
  register(services) {
    services.add(ChatCooldownRepository, (get) => new ChatCooldownRepositoryImpl(get(UserSettingDao)))
    services.addClass(ChatCooldownService, ChatCooldownRepository, SecureTimeService)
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
    services.add(
      OutboundMessageProcessor,
      (get) =>
        new OutboundMessageProcessor({
          messages: get(OutboundMessageRepository),
          mutations: get(ChatMutationRepository),
          commands: get(ChatCommandRepository),
          conversations: get(ConversationSyncRepository),
          sealing: get(SealWaitingMessageUseCase),
          transport: get(SendTransport),
          presence: get(PresenceCacheFactory),
          cooldowns: get(ChatCooldownService),
          acks: get(AckTimeoutTracker),
          events: get(DomainEventPublisher),
        }),
    )
    services.addClass(
      SendPrivateMessageUseCase,
      PrivateMessageRepository,
      EncryptMessageUseCase,
      AuthStateManager,
      DomainEventPublisher,
      Guard,
    )
    services.addClass(
      RetryPrivateMessageUseCase,
      OutboundMessageRepository,
      ChatCooldownService,
      AuthStateManager,
      DomainEventPublisher,
      Guard,
    )
    services.addClass(
      EditPrivateMessageUseCase,
      PrivateMessageRepository,
      ChatMutationRepository,
      EncryptMessageUseCase,
      ChatMutationSync,
      SecureTimeService,
      Guard,
    )
    services.addClass(
      DeletePrivateMessageUseCase,
      PrivateMessageRepository,
      OutboundMessageRepository,
      ChatMutationRepository,
      ChatRequests,
      ChatMutationSync,
      Guard,
    )
    services.add(OutboundQueue, (get) => {
      const [accounts, gate, guard] = [get(AuthStateManager), get(EventGateService), get(Guard)]
      const [messages, processor] = [get(OutboundMessageRepository), get(OutboundMessageProcessor)]
      const settle = (accountId: string) => get(PendingStatusSync).ask(accountId)
      const keyNews = get(ReceiverKeyNews)
      const services = { messages, processor, keyNews, settle, accounts, gate, guard }
      return new OutboundQueue(services, get(DomainEventStream))
    })
    services.add(ReceiptSender, (get) => {
      const [accounts, gate, guard] = [get(AuthStateManager), get(EventGateService), get(Guard)]
      const [receipts, cooldowns] = [get(SeenReceiptRepository), get(ChatCooldownService)]
      const transport = get(SendTransport)
      return new ReceiptSender(
        { receipts, cooldowns, transport, accounts, gate, time: get(SecureTimeService), guard },
        get(DomainEventStream),
      )
    })
  },
}

import { filter, throttleTime } from 'rxjs'
import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { SyncOrchestrator } from '@/application/chat/catching_up/sync_orchestrator'
import { ApplyChatChangesUseCase } from '@/application/chat/chats/apply_chat_changes_use_case'
import { ReceivedKeyVersions } from '@/application/chat/encryption/received_key_versions'
import { SyncKeyVersionsUseCase } from '@/application/chat/encryption/sync_key_versions_use_case'
import { ReceivedPrivateMessageUseCase } from '@/application/chat/messages/received_private_message_use_case'
import { ReceivedSeenPrivateMessageUseCase } from '@/application/chat/messages/received_seen_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SendSuccessMessageUseCase } from '@/application/chat/messages/send_success_message_use_case'
import { SyncOwnPrivateMessageUseCase } from '@/application/chat/messages/sync_own_private_message_use_case'
import { TimedMessageExpiry } from '@/application/chat/messages/timed_message_expiry'
import { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { AccountTurns } from '@/application/socket/account_turns'
import { ChatRequests } from '@/application/socket/chat_requests'
import { IncomingEventDispatcher } from '@/application/socket/dispatcher/incoming_event_dispatcher'
import type { IncomingEventHandlers } from '@/application/socket/dispatcher/incoming_event_handlers'
import { EarlyReceipts } from '@/application/socket/early_receipts'
import { EventGateController, EventGateService } from '@/application/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { SocketSessionManager } from '@/application/socket/socket_session_manager'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { AccountContext } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { Translate } from '@/core/texts/translate'
import { IncomingMessageRepository } from '@/domain/chat/messages/incoming_message_repository'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import {
  NoRoomForMessagesEvent,
  PrivateMessageActionReceivedEvent,
} from '@/domain/chat/messages/receiving_events'
import { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'
import { TimedMessageRepository } from '@/domain/chat/messages/timed_message_repository'
import { MonotonicClock } from '@/domain/device/monotonic_clock'
import { NotificationInbox } from '@/domain/notifications/notification_inbox'
import { PushNotification } from '@/domain/notifications/push_notification'
import { OwnBlockChangedEvent, PeerBlockChangedEvent } from '@/domain/profile/block_changed_events'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

/** In milliseconds, between two notices that the disk has no room for new messages. */
const pauseBetweenHints = 600_000

/** Says how each event of the chat service is handled. */
const handlers = (get: Lookup): IncomingEventHandlers => ({
  receivedMessages: async ({ messages }) => {
    try {
      await get(ReceivedPrivateMessageUseCase).call(AccountContext.currentId, messages)
    } catch (error) {
      // Reconnects, to get these messages again. Otherwise the acknowledgement of a later message would count for them,
      // too.
      get(SocketAuthCoordinator).connectionFailed()
      throw error
    }
  },
  ownMessage: ({ message }) => get(SyncOwnPrivateMessageUseCase).call(message),
  sendSuccess: async ({ key, receiverUserId, dateTime, conversationRequestSent, ...event }) => {
    const { messageId, clientKeyNamespace } = event
    const sent = { accountId: AccountContext.currentId, receiverId: receiverUserId, sentAt: dateTime }
    const ack = { ...sent, localId: key, messageId, clientKeyNamespace }
    await get(SendSuccessMessageUseCase).call(ack, { conversationRequestSent })
  },
  seenMessages: (seen) => get(ReceivedSeenPrivateMessageUseCase).call(seen),
  seenRange: ({ seenDateTime, ...range }) =>
    get(ReceivedSeenPrivateMessageUseCase).applyOrdinaryRange(range, seenDateTime),
  messageAction: async ({ receiverUserId, senderUserId, type }) =>
    get(DomainEventPublisher).publish(
      new PrivateMessageActionReceivedEvent(receiverUserId, senderUserId, type),
    ),
  blockChanged: async ({ forUserId, peerUserId, blocked, isOwnBlock }) => {
    const Event = isOwnBlock ? OwnBlockChangedEvent : PeerBlockChangedEvent
    get(DomainEventPublisher).publish(new Event(forUserId, peerUserId, blocked))
  },
  chatChanges: ({ told }) => get(ApplyChatChangesUseCase).call(told),
  systemMessage: async ({ message }) => {
    await get(NotificationInbox).receive(message)
    const now = get(SecureTimeService).now()
    const notification = PushNotification.fromSystemMessage(message, AccountContext.currentId, now)
    if (notification) await get(NotificationArrivals).tell(notification)
  },
  systemMessageRead: ({ messageId }) => get(NotificationInbox).receiveRead(messageId),
})

/** Receives messages, receipts and other news from the chat service, and applies them. */
export const receiving: Subsystem = {
  register(services) {
    services.addClass(
      SyncOrchestrator,
      SocketSessionManager,
      ChatRequests,
      ReceivedPrivateMessageUseCase,
      AccountTurns,
      EventGateController,
      SocketAuthCoordinator,
      ChatCooldownService,
      Guard,
    )
    services.addClass(AccountTurns)
    services.add(IncomingEventDispatcher, (get) => {
      const [sessions, gate] = [get(SocketSessionManager), get(EventGateService)]
      const [turns, guard] = [get(AccountTurns), get(Guard)]
      return new IncomingEventDispatcher(
        { sessions, gate, turns, guard },
        get(AuthStateManager),
        handlers(get),
      )
    })
    services.addClass(ReceivedKeyVersions, SyncKeyVersionsUseCase, Guard)
    services.addClass(
      ReceivedPrivateMessageUseCase,
      IncomingMessageRepository,
      ReceivedKeyVersions,
      DomainEventPublisher,
      Guard,
    )
    services.addClass(
      TimedMessageExpiry,
      TimedMessageRepository,
      AuthStateManager,
      SecureTimeService,
      Guard,
      DomainEventStream,
    )
    services.addClass(EarlyReceipts, MonotonicClock)
    services.addClass(
      ReceivedSeenPrivateMessageUseCase,
      SeenReceiptRepository,
      EarlyReceipts,
      DomainEventPublisher,
    )
    services.addClass(
      SendSuccessMessageUseCase,
      OutboundMessageRepository,
      ReceivedSeenPrivateMessageUseCase,
      DomainEventPublisher,
      Guard,
    )
    services.addClass(
      SyncOwnPrivateMessageUseCase,
      IncomingMessageRepository,
      ReceivedKeyVersions,
      ReceivedSeenPrivateMessageUseCase,
    )
    services.addClass(
      SendPrivateMessageSeenUseCase,
      PrivateMessageRepository,
      SeenReceiptRepository,
      SecureTimeService,
      DomainEventPublisher,
      Guard,
    )
  },

  start(get) {
    const noRoom = get(DomainEventStream).on(NoRoomForMessagesEvent)
    const isSeen = () => get(AppLifecycle).isVisible
    // Shows few notices, and none while the application is hidden: the service offers the messages again and again, and
    // each time there is no room.
    noRoom.pipe(filter(isSeen), throttleTime(pauseBetweenHints)).subscribe(() => {
      const translate = new Translate(get(UserPreferencesRepository).locale)
      SnackBarHelper.show(translate.get('chat.no_room_for_messages'), { type: 'warning' })
    })
    get(StartupTasks).addCleanup('TimedMessageExpiry.runForAll', () => get(TimedMessageExpiry).runForAll())
    get(AccountHooks).loggedOut.push((accountId) => get(ReceivedKeyVersions).clearAccount(accountId))
  },
}

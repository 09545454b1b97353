/*
 * Connects the events of the chat service with the use cases that store them, and registers the
 * classes on that path. The dispatcher takes sessions, gate, turns and guard together with a table
 * of handlers, one for each kind of event. A handler reshapes its event and passes it to a use
 * case or publishes it as a domain event. `register` only describes how the services are made;
 * `start` looks some of them up and so has to come after it.
 */
import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { EventGateController, EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { SyncOrchestrator } from '@/application/services/catching_up/sync_orchestrator'
import { ChatMessageEventHandler } from '@/application/services/chat_message_event_handler'
import { IncomingEventDispatcher } from '@/application/services/dispatcher/incoming_event_dispatcher'
import type { IncomingEventHandlers } from '@/application/services/dispatcher/incoming_event_handlers'
import { AccountTurns } from '@/application/services/socket/account_turns'
import { ChatRequests } from '@/application/services/socket/chat_requests'
import { EarlyReceipts } from '@/application/services/socket/early_receipts'
import { SocketSessionManager } from '@/application/services/socket/socket_session_manager'
import { TimedMessageExpiry } from '@/application/services/timed_message_expiry'
import { ApplyChatChangesUseCase } from '@/application/use_cases/chat/apply_chat_changes_use_case'
import { UpsertChatUseCase } from '@/application/use_cases/chat/upsert_chat_use_case'
import { ReceivedKeyVersions } from '@/application/use_cases/message_encryption/received_key_versions'
import { SyncKeyVersionsUseCase } from '@/application/use_cases/message_encryption/sync_key_versions_use_case'
import { ReceivedPrivateMessageUseCase } from '@/application/use_cases/private_message/received_private_message_use_case'
import { ReceivedSeenPrivateMessageUseCase } from '@/application/use_cases/private_message/received_seen_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import { SendSuccessMessageUseCase } from '@/application/use_cases/private_message/send_success_message_use_case'
import { SyncOwnPrivateMessageUseCase } from '@/application/use_cases/private_message/sync_own_private_message_use_case'
import { AccountContext } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { OwnBlockChangedEvent, PeerBlockChangedEvent } from '@/domain/events/chat/block_changed_events'
import { PrivateMessageActionReceivedEvent } from '@/domain/events/private_messages/receiving_events'
import { MonotonicClock } from '@/domain/ports/monotonic_clock'
import { IncomingMessageRepository } from '@/domain/repositories/incoming_message_repository'
import { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { SeenReceiptRepository } from '@/domain/repositories/seen_receipt_repository'
import { TimedMessageRepository } from '@/domain/repositories/timed_message_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

/** Who applies what the chat service tells. */
const handlers = (get: Lookup): IncomingEventHandlers => ({
  // The account is taken from AccountContext when the event is handled, not when the table is
  // built, so handlers have to run inside the context of the account that the event is for. Use
  // cases are looked up just as late, on each event.
  receivedMessages: ({ messages }) =>
    get(ReceivedPrivateMessageUseCase).call(AccountContext.currentId, messages),
  ownMessage: ({ message }) => get(SyncOwnPrivateMessageUseCase).call(message),
  // The `key` of the event goes on as localId, the id under which the sender finds its own
  // message, beside the messageId. conversationRequestSent is handed over separately and is not
  // part of the ack.
  sendSuccess: async ({ key, receiverUserId, dateTime, conversationRequestSent, ...event }) => {
    const { messageId, clientKeyNamespace } = event
    const sent = { accountId: AccountContext.currentId, receiverId: receiverUserId, sentAt: dateTime }
    const ack = { ...sent, localId: key, messageId, clientKeyNamespace }
    await get(SendSuccessMessageUseCase).call(ack, { conversationRequestSent })
  },
  seenMessages: (seen) => get(ReceivedSeenPrivateMessageUseCase).call(seen),
  // Ranges go to the same use case as single seen messages but through another method, with the
  // time taken out of the range and passed beside it.
  seenRange: ({ seenDateTime, ...range }) =>
    get(ReceivedSeenPrivateMessageUseCase).applyOrdinaryRange(range, seenDateTime),
  messageAction: async ({ receiverUserId, senderUserId, type }) =>
    get(DomainEventPublisher).publish(
      new PrivateMessageActionReceivedEvent(receiverUserId, senderUserId, type),
    ),
  blockChanged: async ({ forUserId, peerUserId, blocked, isOwnBlock }) => {
    // One kind of event covers both directions of a block. With isOwnBlock true it becomes an
    // OwnBlockChangedEvent, otherwise a PeerBlockChangedEvent, and both carry the same three
    // values.
    const Event = isOwnBlock ? OwnBlockChangedEvent : PeerBlockChangedEvent
    get(DomainEventPublisher).publish(new Event(forUserId, peerUserId, blocked))
  },
  chatChanges: ({ told }) => get(ApplyChatChangesUseCase).call(told),
})

/** Everything that the chat service tells, from the socket to the database. */
export const receiving: Subsystem = {
  register(services) {
    // addClass names a class first and then the services it needs. AccountTurns and
    // ReceivedPrivateMessageUseCase are named here before they are registered below, which works
    // because nothing is looked up until somebody asks for it. A new dependency of a class has to
    // be added to its entry here too.
    services.addClass(
      SyncOrchestrator,
      SocketSessionManager,
      ChatRequests,
      ReceivedPrivateMessageUseCase,
      AccountTurns,
      EventGateController,
      SocketAuthCoordinator,
      Guard,
    )
    services.addClass(AccountTurns)
    // Needs a factory of its own, because the dispatcher takes four services as one object, and a
    // table of handlers that is not a service. It is given EventGateService, while
    // SyncOrchestrator is given EventGateController.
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
      ChatMessageEventHandler,
      DomainEventStream,
      PrivateMessageRepository,
      UpsertChatUseCase,
      Guard,
    )
    services.addClass(
      TimedMessageExpiry,
      TimedMessageRepository,
      UpsertChatUseCase,
      AuthStateManager,
      SecureTimeService,
      Guard,
      DomainEventStream,
    )
    services.addClass(EarlyReceipts, MonotonicClock)
    // Shared by SendSuccessMessageUseCase and SyncOwnPrivateMessageUseCase below. News that a
    // message was seen can overtake the confirmation that it was sent, as receiving.test.ts plays
    // through with a delayed confirmation, so confirming a message and applying receipts belong
    // together. Take care to keep this dependency when changing either of them.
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
      ReceivedSeenPrivateMessageUseCase,
      DomainEventPublisher,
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

  // Only init runs at once. The expiry of timed messages is handed to StartupTasks as a named
  // cleanup and is looked up when that runs. The hook on loggedOut clears the received key
  // versions of the account that has left, and leaves those of other accounts on the device alone.
  start(get) {
    get(ChatMessageEventHandler).init()
    get(StartupTasks).addCleanup('TimedMessageExpiry.runForAll', () => get(TimedMessageExpiry).runForAll())
    get(AccountHooks).loggedOut.push((accountId) => get(ReceivedKeyVersions).clearAccount(accountId))
  },
}

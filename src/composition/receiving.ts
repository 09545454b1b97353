import { AccountHooks } from '@/application/abstractions/account_hooks'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { EventGateController, EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { IncomingEventDispatcher } from '@/application/services/dispatcher/incoming_event_dispatcher'
import type { IncomingEventHandlers } from '@/application/services/dispatcher/incoming_event_handlers'
import { ChatRequests } from '@/application/services/socket/chat_requests'
import { SocketSessionManager } from '@/application/services/socket/socket_session_manager'
import { type CatchingUp, SyncOrchestrator } from '@/application/services/sync/sync_orchestrator'
import { SyncSessionManager } from '@/application/services/sync/sync_session_manager'
import { ReceivedKeyVersions } from '@/application/use_cases/message_encryption/received_key_versions'
import { SyncKeyVersionsUseCase } from '@/application/use_cases/message_encryption/sync_key_versions_use_case'
import { ReceivedPrivateMessageUseCase } from '@/application/use_cases/private_message/received_private_message_use_case'
import { Guard } from '@/core/errors/guard'
import { IncomingMessageRepository } from '@/domain/repositories/incoming_message_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import type { Subsystem } from './subsystem'

/** What a new connection begins with, before anything else uses it. */
const catchingUp = (get: Lookup): CatchingUp => ({
  recoveries: [],
  questions: [
    async (session) => {
      session.expect('sync.offline.messages.completed')
      await get(ChatRequests).offlineMessages(session.id)
    },
  ],
})

/** Who applies what the chat service tells. */
const handlers = (get: Lookup): IncomingEventHandlers => ({
  receivedMessage: ({ message }) => get(ReceivedPrivateMessageUseCase).call(message.userAccountId, [message]),
  offlineMessages: ({ forUserId, messages }) =>
    get(ReceivedPrivateMessageUseCase).receiveWaiting(forUserId, messages),
  syncStepCompleted: async ({ sessionId, taskName, success }) => {
    if (!success) throw new Error('Server synchronization failed')
    get(SyncSessionManager).find(sessionId)?.complete(taskName)
  },
})

/** Everything that the chat service tells, from the socket to the database. */
export const receiving: Subsystem = {
  register(services) {
    services.addClass(SyncSessionManager)
    services.add(SyncOrchestrator, (get) => {
      const [sessions, syncSessions] = [get(SocketSessionManager), get(SyncSessionManager)]
      const [gate, guard] = [get(EventGateController), get(Guard)]
      const coordinator = get(SocketAuthCoordinator)
      return new SyncOrchestrator({ sessions, syncSessions, gate, coordinator, guard }, () => catchingUp(get))
    })
    services.add(IncomingEventDispatcher, (get) => {
      const [sessions, syncSessions] = [get(SocketSessionManager), get(SyncSessionManager)]
      const [gate, guard] = [get(EventGateService), get(Guard)]
      return new IncomingEventDispatcher({ sessions, syncSessions, gate, guard }, handlers(get))
    })
    services.addClass(ReceivedKeyVersions, SyncKeyVersionsUseCase, Guard)
    services.addClass(
      ReceivedPrivateMessageUseCase,
      IncomingMessageRepository,
      ReceivedKeyVersions,
      DomainEventPublisher,
      Guard,
    )
  },

  start(get) {
    get(AccountHooks).loggedOut.push((accountId) => get(ReceivedKeyVersions).clearAccount(accountId))
  },
}

import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { EventGateController, EventGateService } from '@/application/abstractions/socket/event_gate'
import { SendTransport } from '@/application/abstractions/socket/send_transport'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { TokenRefreshService } from '@/application/abstractions/token_refresh_service'
import { ChatMutationSync } from '@/application/services/catching_up/chat_mutation_sync'
import { InboxReconciliation } from '@/application/services/catching_up/inbox_reconciliation'
import { OrdinaryDeliverySync } from '@/application/services/catching_up/ordinary_delivery_sync'
import { SyncOrchestrator } from '@/application/services/catching_up/sync_orchestrator'
import { IncomingEventDispatcher } from '@/application/services/dispatcher/incoming_event_dispatcher'
import { PresenceCacheFactory } from '@/application/services/presence/presence_cache_factory'
import { OutboundQueue } from '@/application/services/sending/outbound_queue'
import { PendingStatusSync } from '@/application/services/sending/pending_status_sync'
import { ReceiptSender } from '@/application/services/sending/receipt_sender'
import { ChatQuestions } from '@/application/services/socket/chat_questions'
import { ChatRequests } from '@/application/services/socket/chat_requests'
import { DefaultSocketAuthCoordinator } from '@/application/services/socket/default_socket_auth_coordinator'
import { EventGateServiceImpl } from '@/application/services/socket/event_gate_service_impl'
import { SocketSessionManager } from '@/application/services/socket/socket_session_manager'
import { Guard } from '@/core/errors/guard'
import { MonotonicClock } from '@/domain/ports/monotonic_clock'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { BaseUrlConfigs } from '@/infrastructure/configs/base_url_configs'
import { PhoenixUserSocketConnection } from '@/infrastructure/phoenix_socket/phoenix_user_socket_connection'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

/** The live connection of each account to the chat service, and who uses it. */
export const chatConnection: Subsystem = {
  register(services) {
    services.addClass(EventGateServiceImpl)
    services.add(EventGateService, (get) => get(EventGateServiceImpl))
    services.add(EventGateController, (get) => get(EventGateServiceImpl))
    services.addClass(SocketSessionManager)
    services.add(SendTransport, (get) => get(SocketSessionManager))
    services.addClass(ChatRequests, SendTransport)
    services.addClass(ChatQuestions, SocketSessionManager)
    services.add(DefaultSocketAuthCoordinator, (get) => {
      const time = get(SecureTimeService)
      const connectionServices = {
        endpoint: () => BaseUrlConfigs.webSocketBaseAddress,
        gate: get(EventGateService),
        time,
        monotonicClock: get(MonotonicClock),
      }
      return new DefaultSocketAuthCoordinator(
        {
          accounts: get(AuthStateManager),
          tokenRefresh: get(TokenRefreshService),
          sessions: get(SocketSessionManager),
          gate: get(EventGateController),
          time,
          guard: get(Guard),
          createConnection: (session) => new PhoenixUserSocketConnection(session, connectionServices),
        },
        get(NetworkAvailability),
        // Whatever works on an account's socket, in the order in which it begins to.
        () => [
          get(SyncOrchestrator),
          get(IncomingEventDispatcher),
          get(PresenceCacheFactory),
          get(OutboundQueue),
          get(ReceiptSender),
          get(InboxReconciliation),
          get(OrdinaryDeliverySync),
          get(ChatMutationSync),
          get(PendingStatusSync),
        ],
      )
    })
    services.add(SocketAuthCoordinator, (get) => get(DefaultSocketAuthCoordinator))
  },

  start(get) {
    const coordinator = get(DefaultSocketAuthCoordinator)
    get(AccountHooks).sessionRetired.push(async (accountId) => coordinator.retireAccount(accountId))
    get(StartupTasks).addAfterFirstFrame('SocketAuthCoordinator.start', () => coordinator.start())
    get(StartupTasks).addOnResume('SocketAuthCoordinator.reconnectDisconnected', () =>
      coordinator.reconnectDisconnected(),
    )
  },
}

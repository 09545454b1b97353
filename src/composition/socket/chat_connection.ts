import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { TokenRefreshService } from '@/application/account/token_refresh_service'
import { ChatMutationSync } from '@/application/chat/catching_up/chat_mutation_sync'
import { InboxReconciliation } from '@/application/chat/catching_up/inbox_reconciliation'
import { OrdinaryDeliverySync } from '@/application/chat/catching_up/ordinary_delivery_sync'
import { SyncOrchestrator } from '@/application/chat/catching_up/sync_orchestrator'
import { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { OutboundQueue } from '@/application/chat/sending/outbound_queue'
import { PendingStatusSync } from '@/application/chat/sending/pending_status_sync'
import { ReceiptSender } from '@/application/chat/sending/receipt_sender'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { ChatQuestions } from '@/application/socket/chat_questions'
import { ChatRequests } from '@/application/socket/chat_requests'
import { DefaultSocketAuthCoordinator } from '@/application/socket/default_socket_auth_coordinator'
import { IncomingEventDispatcher } from '@/application/socket/dispatcher/incoming_event_dispatcher'
import { EventGateController, EventGateService } from '@/application/socket/event_gate'
import { EventGateServiceImpl } from '@/application/socket/event_gate_service_impl'
import { SendTransport } from '@/application/socket/send_transport'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { SocketSessionManager } from '@/application/socket/socket_session_manager'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { MonotonicClock } from '@/domain/device/monotonic_clock'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { BaseUrlConfigs } from '@/infrastructure/http/base_url_configs'
import { PhoenixUserSocketConnection } from '@/infrastructure/socket/phoenix_user_socket_connection'
import { deviceClock } from '@/platform/calendar/device_time'

/** The live connection of each account to the chat service, and the services that use it. */
export const chatConnection: Subsystem = {
  register(services) {
    services.addClass(EventGateServiceImpl)
    services.add(EventGateService, (get) => get(EventGateServiceImpl))
    services.add(EventGateController, (get) => get(EventGateServiceImpl))
    services.addClass(SocketSessionManager)
    services.add(SendTransport, (get) => get(SocketSessionManager))
    services.addClass(ChatRequests, SendTransport)
    services.addClass(ChatQuestions, SocketSessionManager, ChatCooldownService)
    services.add(DefaultSocketAuthCoordinator, (get) => {
      const connectionServices = {
        endpoint: () => BaseUrlConfigs.webSocketBaseAddress,
        gate: get(EventGateService),
        time: get(SecureTimeService),
        monotonicClock: get(MonotonicClock),
      }
      return new DefaultSocketAuthCoordinator(
        {
          accounts: get(AuthStateManager),
          tokenRefresh: get(TokenRefreshService),
          sessions: get(SocketSessionManager),
          gate: get(EventGateController),
          time: deviceClock,
          guard: get(Guard),
          createConnection: (session) => new PhoenixUserSocketConnection(session, connectionServices),
        },
        get(NetworkAvailability),
        // The services that work on an account's socket, in the order in which they are attached.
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

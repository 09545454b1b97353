import type { EventGateController } from '@/application/abstractions/socket/event_gate'
import type {
  SocketAuthCoordinator,
  SocketService,
} from '@/application/abstractions/socket/socket_auth_coordinator'
import type { SocketConnectionState } from '@/application/abstractions/socket/user_socket_connection'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { whileCurrent } from '@/core/helpers/while_current'
import { within } from '@/core/helpers/within'
import type { SocketSessionManager } from '../socket/socket_session_manager'
import type { SyncSession, SyncSessionManager } from './sync_session_manager'

const longestRecovery = 90_000

/** What a new connection catches up with before anything else may use it. Each runs in the account's context. */
export interface CatchingUp {
  /** Done first, one after another, and with requests of their own. `isCurrent` turns false with the connection. */
  readonly recoveries: readonly ((isCurrent: () => boolean) => Promise<void>)[]
  /** Asked together. The connection is ready when everything that the session expects has come. */
  readonly questions: readonly ((session: SyncSession) => Promise<void>)[]
}

/** Brings the device up to date on each new connection, and opens the gate behind it. */
export class SyncOrchestrator implements SocketService {
  /** The connections that are in use or on their way there, by account. */
  private readonly connections = new Map<string, object>()

  constructor(
    private readonly services: {
      readonly sessions: SocketSessionManager
      readonly syncSessions: SyncSessionManager
      readonly gate: EventGateController
      readonly coordinator: SocketAuthCoordinator
      readonly guard: Guard
    },
    private readonly catchingUp: () => CatchingUp,
  ) {}

  attach(): void {
    const session = this.services.sessions.getOrCreateSession()
    session.connectionStateStream.subscribe((state) => this.onState(state))
  }

  detach(): void {
    this.connections.delete(AccountContext.currentId)
  }

  private onState(state: SocketConnectionState): void {
    const accountId = AccountContext.currentId
    this.connections.delete(accountId)
    if (state !== 'connected') return
    const connection = {}
    this.connections.set(accountId, connection)
    const isCurrent = () => this.connections.get(accountId) === connection
    void this.services.guard.runBoundary(() => this.catchUp(isCurrent), 'SyncOrchestrator.catchUp')
  }

  private async catchUp(isCurrent: () => boolean): Promise<void> {
    const { syncSessions, gate, coordinator } = this.services
    const { recoveries, questions } = this.catchingUp()
    const still = whileCurrent(isCurrent)
    gate.updateState('syncing')
    try {
      const recover = async () => {
        for (const recovery of recoveries) await still(recovery(isCurrent))
      }
      await still(within(longestRecovery, recover()))
      await still(syncSessions.run((session) => Promise.all(questions.map((ask) => ask(session)))))
    } catch (error) {
      if (isCurrent()) {
        gate.updateState('error')
        coordinator.connectionFailed()
      }
      throw error
    }
    coordinator.connectionReady()
    gate.updateState('open')
  }
}

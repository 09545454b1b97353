import { filter, first, firstValueFrom, tap, timeout } from 'rxjs'
import type { AccountTurns } from '@/application/socket/account_turns'
import type { ChatRequests } from '@/application/socket/chat_requests'
import type { EventGateController } from '@/application/socket/event_gate'
import type { IncomingEvent } from '@/application/socket/incoming_event'
import type { SocketAuthCoordinator, SocketService } from '@/application/socket/socket_auth_coordinator'
import type { SocketSessionManager } from '@/application/socket/socket_session_manager'
import type { SocketConnectionState } from '@/application/socket/user_socket_connection'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { boolean, object } from '@/core/json/json_reader'
import { whileCurrent } from '@/platform/promises/while_current'
import type { ReceivedPrivateMessageUseCase } from '../messages/received_private_message_use_case'
import type { ChatCooldownService } from '../sending/chat_cooldown_service'
import { CreateSessionId } from './create_session_id'
import { readSyncPrivateMessages } from './models/sync_private_messages'

/**
 * In milliseconds: the timeout between two chunks. A chunk holds up to 100 messages and arrives as one frame, which
 * takes a slow line many seconds.
 */
const longestSilence = 30_000

const readMessages = object((field) => field('messages', readSyncPrivateMessages, []))
const readSuccess = object((field) => field('success', boolean))

/**
 * Prepares a new connection: fetches the timed messages that have waited, and then opens the gate for all other work.
 * Timed messages are not part of the history, so no later page would bring them.
 */
export class SyncOrchestrator implements SocketService {
  /** The connections that are in use or being prepared, by the account's id. */
  private readonly connections = new Map<string, object>()

  constructor(
    private readonly sessions: SocketSessionManager,
    private readonly requests: ChatRequests,
    private readonly received: ReceivedPrivateMessageUseCase,
    private readonly turns: AccountTurns,
    private readonly gate: EventGateController,
    private readonly coordinator: SocketAuthCoordinator,
    private readonly cooldowns: Pick<ChatCooldownService, 'keep'>,
    private readonly guard: Guard,
  ) {}

  attach(): void {
    const session = this.sessions.getOrCreateSession()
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
    void this.guard.runBoundary(() => this.prepare(isCurrent), 'SyncOrchestrator.prepare')
  }

  private async prepare(isCurrent: () => boolean): Promise<void> {
    this.gate.updateState('syncing')
    try {
      const ask = () => this.askForWaiting(isCurrent)
      await whileCurrent(isCurrent)(this.cooldowns.keep(AccountContext.currentId, 'sync', ask))
    } catch (error) {
      if (isCurrent()) this.giveUp()
      throw error
    }
    this.coordinator.connectionReady()
    this.gate.updateState('open')
  }

  /** Resolves when all waiting messages have arrived. Some are stored only later, but before any event that follows. */
  private async askForWaiting(isCurrent: () => boolean): Promise<void> {
    const sessionId = CreateSessionId.newSession(AccountContext.currentId)
    const end = this.sessions.getOrCreateSession().incomingEvents.pipe(
      filter(({ payload }) => payload.sessionId === sessionId),
      timeout({ each: longestSilence }),
      tap((event) => {
        if (event.event !== 'sync.offline.messages.chunk') return
        void this.guard.runBoundary(() => this.store(event, isCurrent), 'SyncOrchestrator.store')
      }),
      first(({ event }) => event === 'sync.offline.messages.completed'),
    )
    const [{ payload }] = await Promise.all([firstValueFrom(end), this.requests.offlineMessages(sessionId)])
    if (!readSuccess(payload)) throw new Error('Server synchronization failed')
  }

  private async store({ payload }: IncomingEvent, isCurrent: () => boolean): Promise<void> {
    const messages = readMessages(payload)
    const accountId = AccountContext.currentId
    try {
      await this.turns.take(() => this.received.receiveWaiting(accountId, messages))
    } catch (error) {
      // The server sends these messages again on the next connection.
      if (isCurrent()) this.giveUp()
      throw error
    }
  }

  private giveUp(): void {
    this.gate.updateState('error')
    this.coordinator.connectionFailed()
  }
}

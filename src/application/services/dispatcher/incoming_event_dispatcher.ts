/*
 * Sorts each account's incoming events onto two paths. Answers to a running synchronisation go
 * straight to their session, while all others queue in the account's inbox and are applied one at
 * a time while its gate is open. Both attach and detach take the account from AccountContext, so
 * they must run inside it. An inbox listens from its construction until close, and events that
 * arrive before the gate opens stay queued.
 */
import { filter } from 'rxjs'
import type { EventGateService } from '@/application/abstractions/socket/event_gate'
import type { IncomingEvent } from '@/application/abstractions/socket/incoming_event'
import type { SocketService } from '@/application/abstractions/socket/socket_auth_coordinator'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { SocketSessionManager } from '../socket/socket_session_manager'
import type { SyncSessionManager } from '../sync/sync_session_manager'
import { applyEvent, type IncomingEventHandlers } from './incoming_event_handlers'
import { IncomingEventMapper } from './incoming_event_mapper'
import { isFor, isSyncAnswer, type TypedIncomingEvent } from './typed_incoming_event'

interface DispatcherServices {
  readonly sessions: SocketSessionManager
  readonly syncSessions: SyncSessionManager
  readonly gate: EventGateService
  readonly guard: Guard
}

/**
 * Takes what the chat service tells each account to those who apply it: answers of a synchronisation at once, all else
 * in the order of its arrival while the account's gate is open.
 */
export class IncomingEventDispatcher implements SocketService {
  private readonly inboxes = new Map<string, AccountInbox>()

  constructor(
    private readonly services: DispatcherServices,
    private readonly handlers: IncomingEventHandlers,
  ) {}

  attach(): void {
    const accountId = AccountContext.currentId
    this.inboxes.set(accountId, new AccountInbox(accountId, this.services, this.handlers))
  }

  detach(): void {
    const accountId = AccountContext.currentId
    this.inboxes.get(accountId)?.close()
    this.inboxes.delete(accountId)
  }
}

type Work = () => Promise<void>

class AccountInbox {
  private waiting: Work[] = []
  private isWorking = false
  private readonly subscription

  constructor(
    private readonly accountId: string,
    private readonly services: DispatcherServices,
    private readonly handlers: IncomingEventHandlers,
  ) {
    const { sessions, gate } = services
    this.subscription = sessions.getOrCreateSession().incomingEvents.subscribe((event) => this.receive(event))
    const opens = gate.stateStream.pipe(filter((state) => state === 'open'))
    // Drains what queued up while the gate was shut; otherwise the queue would stand still until
    // another event arrived.
    this.subscription.add(opens.subscribe(() => this.work()))
  }

  close(): void {
    this.subscription.unsubscribe()
    this.waiting = []
  }

  private receive(raw: IncomingEvent): void {
    const event = this.read(raw)
    if (!event) return
    const apply = () => raw.pendingSeenSession.run(() => applyEvent(this.handlers, event))
    if (isSyncAnswer(event)) {
      // These cannot wait for the gate, because SyncOrchestrator opens it only after the session
      // is complete. An answer whose session is no longer found is dropped.
      this.services.syncSessions.find(event.sessionId)?.apply(apply)
      return
    }
    this.waiting.push(() => this.services.guard.runBoundary(apply, `IncomingEvent.${event.kind}`))
    void this.work()
  }

  /** Null for an event that means nothing to this account, or cannot be understood. */
  private read(raw: IncomingEvent): TypedIncomingEvent | null {
    try {
      const event = IncomingEventMapper.from(raw)
      // Caught just below, so such an event is reported and dropped like an unreadable one.
      if (event && !isFor(this.accountId, event)) throw new Error('An event came to another account')
      return event
    } catch (error) {
      this.services.guard.capture(error, 'IncomingEvent.read', { event: raw.event })
      return null
    }
  }

  private async work(): Promise<void> {
    // The running loop also takes what was pushed meanwhile; a second loop would let events
    // overtake each other.
    if (this.isWorking) return
    this.isWorking = true
    // The gate is asked again before each event, so if it closes midway the rest keep their place
    // until it opens.
    while (this.services.gate.isOpen()) {
      const next = this.waiting.shift()
      if (!next) break
      await next()
    }
    this.isWorking = false
  }
}

import { filter } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Guard } from '@/core/errors/guard'
import type { AccountTurns } from '../account_turns'
import { AccountWorkers } from '../account_workers'
import type { EventGateService } from '../event_gate'
import type { IncomingEvent } from '../incoming_event'
import type { SocketSessionManager } from '../socket_session_manager'
import { applyEvent, type IncomingEventHandlers } from './incoming_event_handlers'
import { IncomingEventMapper } from './incoming_event_mapper'
import { isFor, type TypedIncomingEvent } from './typed_incoming_event'

interface DispatcherServices {
  readonly sessions: SocketSessionManager
  readonly gate: EventGateService
  readonly turns: AccountTurns
  readonly guard: Guard
}

/**
 * Passes the events of the chat service to their handlers, in the order of their arrival. Events that come before the
 * account's gate is open (see `GateStateType`) wait until it opens.
 */
export class IncomingEventDispatcher extends AccountWorkers<AccountInbox> {
  constructor(
    services: DispatcherServices,
    accounts: Pick<AuthStateManager, 'captureSession'>,
    handlers: IncomingEventHandlers,
  ) {
    super(accounts, ({ id }) => new AccountInbox(id, services, handlers))
  }
}

const mostTogether = 100

class AccountInbox {
  /** The events that wait until the gate is open, each as the work that applies it. */
  private held: (() => Promise<void>)[] = []
  /** The latest event, while it waits for its turn. */
  private last: TypedIncomingEvent | null = null
  private readonly subscription

  constructor(
    private readonly accountId: string,
    private readonly services: DispatcherServices,
    private readonly handlers: IncomingEventHandlers,
  ) {
    const { sessions, gate } = services
    this.subscription = sessions.getOrCreateSession().incomingEvents.subscribe((event) => this.receive(event))
    const opens = gate.stateStream.pipe(filter((state) => state === 'open'))
    this.subscription.add(opens.subscribe(() => this.release()))
  }

  close(): void {
    this.subscription.unsubscribe()
    this.held = []
  }

  private receive(raw: IncomingEvent): void {
    const event = this.read(raw)
    if (!event) return
    if (this.isJoined(event)) return
    const { pendingSeenSession: signIn } = raw
    const apply = async () => {
      if (this.last === event) this.last = null
      if (signIn.isCurrent()) await signIn.run(() => applyEvent(this.handlers, event))
    }
    this.held.push(() => this.services.guard.runBoundary(apply, `IncomingEvent.${event.kind}`))
    if (this.services.gate.isOpen()) this.release()
  }

  /**
   * Adds new messages to the latest event if that has brought messages, too, and still waits: storing many takes hardly
   * longer than storing one.
   */
  private isJoined(event: TypedIncomingEvent): boolean {
    const { last } = this
    const isOneMore = event.kind === 'receivedMessages' && last?.kind === 'receivedMessages'
    if (isOneMore && last.messages.length < mostTogether) {
      last.messages.push(...event.messages)
      return true
    }
    this.last = event
    return false
  }

  private release(): void {
    for (const apply of this.held.splice(0)) void this.services.turns.take(apply)
  }

  /** Returns null for an event that needs no handler, that cannot be read, or that is for another account. */
  private read(raw: IncomingEvent): TypedIncomingEvent | null {
    try {
      const event = IncomingEventMapper.from(raw)
      if (event && !isFor(this.accountId, event)) throw new Error('An event came to another account')
      return event
    } catch (error) {
      this.services.guard.capture(error, 'IncomingEvent.read', { event: raw.event })
      return null
    }
  }
}

/*
 * Keeps one account's connection to its channel, from opening the socket to the final state.
 * `connect` opens a socket, joins the topic and only then reports "connected". From there on
 * `send` pushes packets and waits for the replies, while messages from the server pass through
 * `receive` to `incomingEvents`. Refusals, the time limit, a closed socket and `dispose` all lead
 * to `end`, which takes effect once. An ended connection can't be used again, so a new attempt
 * needs a new object.
 */
import { firstValueFrom, race, Subject, timer } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { EventGateService } from '@/application/socket/event_gate'
import type { IncomingEvent } from '@/application/socket/incoming_event'
import type { PendingSeenSession } from '@/application/socket/pending_seen_session'
import type { SendPacket } from '@/application/socket/send_transport'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import { SocketReconnectPolicy } from '@/application/socket/socket_reconnect_policy'
import { type SocketConnectionState, UserSocketConnection } from '@/application/socket/user_socket_connection'
import { NetworkException } from '@/core/exceptions/server_exception'
import { TransportException } from '@/core/exceptions/transport_exception'
import { type JsonRecord, orNull, record } from '@/core/json/json_reader'
import type { MonotonicClock } from '@/domain/device/monotonic_clock'
import { type PhoenixMessage, PhoenixSocket } from '@/platform/socket/phoenix_socket'
import { isBlocked, refusedPush, stateAfterRefusal } from './refusals'

/**
 * Covers the whole of `connect`: all attempts to open a socket, the delays between them and the
 * join.
 */
const connectTimeout = 10_000
const pushTimeout = 10_000
/** The service takes longer to clear a whole conversation. */
const clearingTimeout = 45_000

const joinPayload = { recoveryVersion: 2, mutationVersion: 1, receiptBatchSize: 100 }

export interface ConnectionServices {
  endpoint: () => string
  gate: EventGateService
  time: SecureTimeService
  monotonicClock: MonotonicClock
}

/** Connects to the account's own channel of the chat service. Each connection has its own socket. */
export class PhoenixUserSocketConnection extends UserSocketConnection {
  private readonly states = new Subject<SocketConnectionState>()
  private readonly events = new Subject<IncomingEvent>()
  readonly connectionStateStream = this.states.asObservable()
  readonly incomingEvents = this.events.asObservable()

  private current: SocketConnectionState = 'disconnected'
  private socket: PhoenixSocket | null = null
  /**
   * Needed beside `current`, because "disconnected" is the state both before the first connect and
   * after an end. It is never reset.
   */
  private hasEnded = false

  constructor(
    private readonly session: PendingSeenSession,
    private readonly services: ConnectionServices,
  ) {
    super()
  }

  get state(): SocketConnectionState {
    return this.current
  }

  get isSilent(): boolean {
    return this.socket?.isSilent ?? false
  }

  /**
   * A second call while connecting or connected returns at once and does not wait for the first
   * one. A failed connect rejects with the final state in the exception.
   */
  async connect(token: string): Promise<void> {
    if (this.hasEnded) throw new Error('Connection already disposed')
    if (this.current !== 'disconnected') return
    this.changeState('connecting')
    // Ending the connection closes the current socket and emits a state, which also wakes `open`
    // if it is waiting between two attempts.
    const limit = setTimeout(() => this.end('error'), connectTimeout)
    try {
      const socket = await this.open(token)
      const reply = await socket.join(this.topic, joinPayload)
      if (reply.status === 'error') this.end(stateAfterRefusal(reply.response))
      else if (reply.status !== 'ok') this.end('error')
    } finally {
      // Without this, the limit would end a working connection 10 seconds after `connect` was
      // called.
      clearTimeout(limit)
    }
    // Checks the flag and not the reply, because the connection may also have ended by the limit,
    // by `dispose` or by a closed socket. It also keeps "connected" from replacing a final state.
    if (this.hasEnded) throw new NetworkException('socket_connection_failed', this.current)
    this.changeState('connected')
  }

  async send({ topic, event, payload }: SendPacket): Promise<void> {
    // Nothing has been sent at this point, so the caller gets a different exception than for a
    // push that failed.
    if (!this.socket || this.current !== 'connected' || topic !== this.topic) {
      throw TransportException.notConnected(this.session.accountId)
    }
    const isClearing =
      event === 'chat.mutate' && (payload.action === 'clear' || payload.action === 'deleteConversation')
    const reply = await this.socket.push(topic, event, payload, isClearing ? clearingTimeout : pushTimeout)
    switch (reply.status) {
      case 'ok':
        if (event === 'send.message' && isBlocked(reply.response)) throw new SocketPushException('blocked')
        return
      case 'error':
        throw refusedPush(reply.response)
      // After a timeout or a closed connection the service may or may not have handled the push,
      // so the outcome is unknown. Callers must not take these two for a refusal.
      case 'timeout':
        throw new SocketPushException('timeout', { outcomeUnknown: true })
      case 'closed':
        throw new SocketPushException('connection_closed', { outcomeUnknown: true })
    }
  }

  /**
   * Completes the streams first, so subscribers see them finish without a last "disconnected".
   * `end` still closes the socket and updates `state`, unless the connection has ended before.
   */
  dispose(): void {
    this.states.complete()
    this.events.complete()
    this.end('disconnected')
  }

  private get topic(): string {
    return `user:${this.session.accountId}`
  }

  /**
   * Retries until the socket is open or the connection has ended, because the first attempts often fail right after a
   * change of networks.
   */
  private async open(token: string): Promise<PhoenixSocket> {
    const address = new URL(this.services.endpoint())
    address.searchParams.set('token', token)
    address.searchParams.set('user_id', this.session.accountId)
    address.searchParams.set('vsn', '2.0.0')
    for (let attempt = 1; ; attempt++) {
      const socket = new PhoenixSocket(address)
      // Stored before it has opened, so that `end` can close a socket that is still connecting.
      this.socket = socket
      if (await socket.opened) {
        socket.messages$.subscribe({
          next: (message) => this.receive(message),
          // Runs after every closing of an opened socket. `end` ignores it if a reason was
          // recorded earlier.
          complete: () => this.end('disconnected'),
        })
        return socket
      }
      const delay = timer(SocketReconnectPolicy.nextDelay(attempt))
      // Waits for the delay or for the end of the connection, which makes `states` emit or complete.
      if (!this.hasEnded) await firstValueFrom(race(delay, this.states), { defaultValue: null })
      // This socket never opened. It is returned only to leave the loop, and `connect` then throws
      // because the connection has ended.
      if (this.hasEnded) return socket
    }
  }

  private receive({ event, payload }: PhoenixMessage): void {
    if (event === 'auth.token_expired') this.end('unauthorized')
    // An event without a valid payload gets an empty one. The code that handles the event can then refuse it.
    else this.events.next(this.read(event, orNull(record)(payload) ?? {}))
  }

  private read(event: string, payload: JsonRecord): IncomingEvent {
    const { gate, time, monotonicClock } = this.services
    const isSeen = event === 'seen.message'
    const isReceipt = isSeen || event === 'delivery.message' || event === 'sync.delivery.messages'
    // Only a "seen.message" that arrives while connected and with the gate open gets a live
    // arrival time. The monotonic time is kept for all three receipt events, but only if
    // `seenDateTime` is an integer: 3 qualifies, "3" does not.
    return {
      event,
      payload,
      liveReceiptArrivalMillis: isSeen && this.current === 'connected' && gate.isOpen() ? time.now() : null,
      monotonicReceivedMillis:
        isReceipt && Number.isInteger(payload.seenDateTime) ? monotonicClock.elapsedMilliseconds : null,
      pendingSeenSession: this.session,
    }
  }

  private changeState(state: SocketConnectionState): void {
    // Set before the state is emitted, so a subscriber that reads `state` sees the new one.
    this.current = state
    this.states.next(state)
  }

  /** Only the first reason counts: a connection that was refused keeps that state when its socket closes afterwards. */
  private end(state: SocketConnectionState): void {
    if (this.hasEnded) return
    // Must be set before the socket is closed. Closing completes the socket's messages, which
    // calls `end` again with "disconnected" and would replace the real reason.
    this.hasEnded = true
    this.socket?.close()
    this.changeState(state)
  }
}

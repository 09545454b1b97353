import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import { WebSocketServer } from 'ws'
import type { Sessions } from '../people/sessions.ts'
import { socketPath } from './base_paths.ts'
import type { Faults } from './faults.ts'
import { FieldError, fields, oneOf, type Reader } from './fields.ts'
import type { ReceivedRequests } from './received_requests.ts'
import { Refusal } from './refusal.ts'
import { type Listener, SocketConnection, type SocketHub } from './socket_connection.ts'
import type { Payload, SocketFrame } from './socket_frame.ts'
import type { State } from './state.ts'

/** One event that a client pushed on its user channel. */
export interface Push {
  readonly userId: string
  readonly connection: SocketConnection
  /** Returns the payload, or refuses the push if the reader does not accept it. */
  read<T>(reader: Reader<T>): T
  /** Replies that the push was accepted. Events to the same connection have to be sent afterwards. */
  accept(response?: Payload): void
}

/** Thrown to refuse a push. */
export class PushRefusal extends Error {
  constructor(readonly response: { reason: string; outcome?: 'unknown'; retryAfterMs?: number }) {
    super(response.reason)
  }
}

interface ChatSocketOptions {
  faults: Faults
  received: ReceivedRequests
  sessions: Sessions
  state: State
  now: () => number
  print: (line: string) => void
}

const joinFields = fields({
  recoveryVersion: oneOf(2),
  mutationVersion: oneOf(1),
  receiptBatchSize: oneOf(100),
})

/** The live connection of the chat: one WebSocket for each signed-in device, which joins the channel of its user. */
export class ChatSocket {
  /** Receivers of users' events: connected devices that have joined their channel, and simulated people. */
  readonly listeners = new Set<Listener>()
  private readonly server = new WebSocketServer({ noServer: true })
  private readonly handlers = new Map<string, (push: Push) => void>()
  private readonly checks: ((userId: string, event: string) => void)[] = []
  private readonly presenceListeners: ((userId: string) => void)[] = []
  private readonly lastSeenAt: Map<string, number>
  private readonly tokenTimer = setInterval(() => this.checkTokens(), 1000).unref()
  private readonly hub: SocketHub

  constructor(private readonly options: ChatSocketOptions) {
    this.lastSeenAt = options.state.table('last_seen')
    this.hub = {
      faults: options.faults,
      received: options.received,
      print: options.print,
      refuseJoin: (connection, frame) => this.refuseJoin(connection, frame),
      answer: (connection, frame, accept) => this.answer(connection, frame, accept),
      joined: (connection) => this.attach(connection),
      left: (connection) => this.detach(connection),
    }
  }

  /** Registers the handler of an event that clients push. */
  on(event: string, handler: (push: Push) => void) {
    if (this.handlers.has(event)) throw new Error(`Two services answer ${event}`)
    this.handlers.set(event, handler)
  }

  /** Registers a check that runs before each push is handled. It can refuse the push by throwing. */
  beforeEach(check: (userId: string, event: string) => void) {
    this.checks.push(check)
  }

  /** From now on, the listener gets the events of its user, who counts as online. */
  attach(listener: Listener) {
    this.listeners.add(listener)
    this.announce(listener.userId)
  }

  detach(listener: Listener) {
    this.listeners.delete(listener)
    this.lastSeenAt.set(listener.userId, this.options.now())
    this.announce(listener.userId)
  }

  /** Sends an event to every connected device of a user, except for `cause`. */
  send(userId: string, event: string, payload: Payload, cause?: Listener) {
    for (const listener of this.listeners) {
      if (listener.userId === userId && listener !== cause) listener.send(event, payload)
    }
    // The state is saved after each request, but simulated people send messages without any request.
    this.options.state.saveSoon()
  }

  /** Registers a listener that is called with the user's id whenever somebody may have come online or gone offline. */
  onPresence(listener: (userId: string) => void) {
    this.presenceListeners.push(listener)
  }

  isOnline(userId: string): boolean {
    return [...this.listeners].some((listener) => listener.userId === userId)
  }

  lastSeen(userId: string): number | null {
    return this.lastSeenAt.get(userId) ?? null
  }

  /** Disconnects devices whose access token is no longer valid. */
  checkTokens() {
    for (const listener of this.listeners) {
      if (listener instanceof SocketConnection && !this.options.sessions.withToken(listener.token)) {
        listener.expire()
      }
    }
  }

  async upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    const order = this.options.faults.take('GET', pathname)
    if (order?.delay) await wait(order.delay)
    const userId = searchParams.get('user_id')
    const token = searchParams.get('token')
    const isWellFormed = pathname === socketPath && searchParams.get('vsn') === '2.0.0'
    if (!isWellFormed || userId === null || token === null) {
      this.options.print(`Socket refused: it opens at ${socketPath} with token, user_id and vsn=2.0.0`)
    }
    if (!isWellFormed || userId === null || token === null || order?.answer !== undefined) {
      socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\ncontent-length: 0\r\n\r\n')
      return
    }
    this.server.handleUpgrade(request, socket, head, (opened) => {
      new SocketConnection(opened, this.hub, userId, token)
    })
  }

  close() {
    clearInterval(this.tokenTimer)
    for (const listener of this.listeners) this.detach(listener)
    for (const client of this.server.clients) client.terminate()
    this.server.close()
  }

  private refuseJoin(connection: SocketConnection, { topic, payload }: SocketFrame): string | undefined {
    const session = this.options.sessions.withToken(connection.token)
    if (!session) return 'unauthorized'
    if (session.userId !== connection.userId || topic !== `user:${session.userId}`) return 'forbidden'
    try {
      joinFields(payload, 'payload')
      connection.deviceId = session.id
      return undefined
    } catch (error) {
      return this.explain('phx_join', error).reason
    }
  }

  private answer(
    connection: SocketConnection,
    { event, payload }: SocketFrame,
    accept: Push['accept'],
  ): Payload | undefined {
    const handler = this.handlers.get(event)
    if (!handler) {
      this.options.print(`No local service answers the socket event ${event}`)
      return { reason: 'unknown_event' }
    }
    try {
      for (const check of this.checks) check(connection.userId, event)
      handler({ userId: connection.userId, connection, read: (reader) => reader(payload, 'payload'), accept })
      return undefined
    } catch (error) {
      if (error instanceof PushRefusal) return { ...error.response }
      return error instanceof Refusal ? { reason: error.code } : this.explain(event, error)
    } finally {
      this.options.state.saveSoon()
    }
  }

  private explain(event: string, error: unknown): { reason: string } {
    if (error instanceof FieldError) {
      this.options.print(`Socket event ${event} refused: ${error.message}`)
      return { reason: 'invalid_request' }
    }
    this.options.print(`Socket event ${event} failed: ${error instanceof Error ? error.stack : error}`)
    return { reason: 'internal_error' }
  }

  private announce(userId: string) {
    for (const listener of this.presenceListeners) listener(userId)
  }
}

import { type Observable, Subject } from 'rxjs'
import { readFrame, writeFrame } from './phoenix_frame'

/** The server's reply to a pushed frame, `timeout` if none came in time, or `closed` if the socket ended first. */
export type PushReply =
  { readonly status: 'ok' | 'error'; readonly response: unknown } | { readonly status: 'timeout' | 'closed' }

export interface PhoenixMessage {
  readonly topic: string
  readonly event: string
  readonly payload: unknown
}

const heartbeatInterval = 30_000
const heartbeatTimeout = 10_000
const pushTimeout = 10_000

/**
 * A WebSocket for the Phoenix channels protocol. It never reconnects: after the end of the connection, or of a single
 * channel, its owner creates a new socket.
 */
export class PhoenixSocket {
  /** What arrives on the joined channels; completes when the socket ends. */
  readonly messages$: Observable<PhoenixMessage>
  /** Resolves to true when the socket opens, or to false if it ends before that. */
  readonly opened: Promise<boolean>

  private readonly messages = new Subject<PhoenixMessage>()
  private readonly socket: WebSocket
  private readonly joinRefs = new Map<string, string>()
  private readonly waiting = new Map<string, (reply: PushReply) => void>()
  private heartbeat: ReturnType<typeof setInterval> | undefined
  private lastRef = 0
  private heardAt = Date.now()
  private isClosed = false

  constructor(address: string | URL) {
    this.messages$ = this.messages.asObservable()
    const socket = new WebSocket(address)
    this.socket = socket
    this.opened = new Promise((resolve) => {
      socket.addEventListener('open', () => {
        if (this.isClosed) return
        this.heartbeat = setInterval(() => this.beat(), heartbeatInterval)
        resolve(true)
      })
      this.messages.subscribe({ complete: () => resolve(false) })
    })
    socket.addEventListener('message', ({ data }) => this.receive(data))
    // There is no listener for "error": that event has no details, and "close" always follows.
    socket.addEventListener('close', () => this.close())
  }

  /**
   * Whether the server has been silent for longer than the heartbeats allow. While a phone sleeps, no timer runs and no
   * loss of the connection is noticed, so the socket still seems to be open afterwards.
   */
  get isSilent(): boolean {
    return Date.now() - this.heardAt > heartbeatInterval + heartbeatTimeout
  }

  join(topic: string, payload: unknown): Promise<PushReply> {
    this.joinRefs.set(topic, String(this.lastRef + 1))
    return this.push(topic, 'phx_join', payload)
  }

  /** Sends a frame over the open socket and returns its outcome: `closed`, not an error, if the socket ends first. */
  push(topic: string, event: string, payload: unknown, timeout = pushTimeout): Promise<PushReply> {
    if (this.isClosed) return Promise.resolve({ status: 'closed' })
    const ref = String(++this.lastRef)
    return new Promise((resolve) => {
      const settle = (reply: PushReply) => {
        clearTimeout(timer)
        this.waiting.delete(ref)
        resolve(reply)
      }
      const timer = setTimeout(() => settle({ status: 'timeout' }), timeout)
      this.waiting.set(ref, settle)
      this.socket.send(writeFrame({ joinRef: this.joinRefs.get(topic) ?? null, ref, topic, event, payload }))
    })
  }

  close(reason = ''): void {
    if (this.isClosed) return
    this.isClosed = true
    clearInterval(this.heartbeat)
    // On a dead connection the closing handshake may take a minute. Nothing here waits for it.
    this.socket.close(1000, reason)
    this.messages.complete()
    for (const settle of [...this.waiting.values()]) settle({ status: 'closed' })
  }

  private async beat(): Promise<void> {
    const { status } = this.isSilent
      ? { status: 'timeout' }
      : await this.push('phoenix', 'heartbeat', {}, heartbeatTimeout)
    if (status === 'timeout') this.close('heartbeat timeout')
  }

  private receive(data: unknown): void {
    if (this.isClosed) return
    this.heardAt = Date.now()
    const frame = readFrame(data)
    if (!frame) {
      // The content of the frame is lost. Only a new connection makes sure that nothing is missing.
      this.close('unreadable frame')
      return
    }
    const { ref, topic, event, payload } = frame
    if (event === 'phx_reply') {
      if (ref !== null) this.waiting.get(ref)?.(readReply(payload))
    } else if (this.joinRefs.has(topic)) {
      if (event === 'phx_error' || event === 'phx_close') this.close()
      else this.messages.next({ topic, event, payload })
    }
  }
}

function readReply(payload: unknown): PushReply {
  const { status, response }: { status?: unknown; response?: unknown } = Object(payload)
  return { status: status === 'ok' ? 'ok' : 'error', response }
}

import { type Observable, Subject } from 'rxjs'
import { readFrame, writeFrame } from './phoenix_frame'

/** What became of a frame that was pushed: the other side's answer, or none in time, or none at all. */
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
 * A web socket that speaks the Phoenix channels protocol. It is opened once: after any kind of end, and be it
 * a single channel's, its owner makes a new one.
 */
export class PhoenixSocket {
  /** What arrives on the joined channels; completes when the socket ends. */
  readonly messages$: Observable<PhoenixMessage>
  /** False when it has ended before it was open. */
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
    // Follows every error, and says no more about it.
    socket.addEventListener('close', () => this.close())
  }

  /**
   * Whether it has missed its heartbeats. While a phone sleeps no timer runs and nobody hears of a lost connection,
   * so it still seems to be open afterwards.
   */
  get isSilent(): boolean {
    return Date.now() - this.heardAt > heartbeatInterval + heartbeatTimeout
  }

  join(topic: string, payload: unknown): Promise<PushReply> {
    this.joinRefs.set(topic, String(this.lastRef + 1))
    return this.push(topic, 'phx_join', payload)
  }

  /** Never throws: a socket that ends answers everything that still waits. */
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
    // Its own closing may take a minute on a dead link; nobody waits for it.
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
      // Whatever it was is lost; only a new start makes sure that nothing is missing.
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

import { within } from '@/platform/promises/within'
import type { GateStateType } from './event_gate'
import { SocketReconnectPolicy } from './socket_reconnect_policy'

/** After so many failures in a row the user is told, and can try as well. */
const patientRuns = 5
const runTimeout = 10_000

/** One try to connect, with the connection that comes of it. */
export class SocketRecoveryAttempt {
  /** Whether it has failed while its connection was still being made. */
  hasFailed = false
  private valid = true

  constructor(
    /** Counts all tries. */
    readonly id: number,
    /** Counts those since the last success, from 1. */
    readonly run: number,
  ) {}

  /** False for good as soon as another try may take its place. */
  get isValid(): boolean {
    return this.valid
  }

  invalidate(): void {
    this.valid = false
  }
}

export interface RecoveryActions {
  /** Makes the connection of an attempt. */
  connect(attempt: SocketRecoveryAttempt): Promise<void>
  /** Ends whatever connection there is. */
  close(): void
  report(state: GateStateType): void
  onError(error: unknown): void
}

/**
 * - `idle`: not begun or stopped; or failing for long, and then the next try can also be begun from outside.
 * - `connecting`: a connection is being made.
 * - `syncing`: it stands, and `ready` or `failed` will tell what became of it.
 * - `waiting`: for the next try.
 * - `forbidden`, `disposed`: never again.
 */
type Phase = 'idle' | 'connecting' | 'syncing' | 'ready' | 'waiting' | 'forbidden' | 'disposed'

/** Decides when an account's connection is tried again: ever more slowly, and until it stands. */
export class SocketRecoveryController {
  private phase: Phase = 'idle'
  private attempt: SocketRecoveryAttempt | null = null
  private running = Promise.resolve()
  private timer: ReturnType<typeof setTimeout> | undefined
  private attempts = 0
  private runs = 0

  constructor(private readonly actions: RecoveryActions) {}

  get isReady(): boolean {
    return this.phase === 'ready'
  }

  /** Begins anew unless it is trying already; resolves when the first try is over. */
  start(): Promise<void> {
    if (this.phase === 'idle' || this.phase === 'ready') {
      this.runs = 0
      this.begin()
    }
    return this.running
  }

  /** The connection is up to date and in use. */
  ready(): void {
    if (this.phase !== 'connecting' && this.phase !== 'syncing') return
    this.phase = 'ready'
    this.runs = 0
  }

  /** The connection was lost, or of no use. */
  failed(): void {
    if (this.phase === 'connecting' && this.attempt) this.attempt.hasFailed = true
    else if (this.phase === 'syncing' || this.phase === 'ready') this.retry()
  }

  stop({ forbidden = false } = {}): void {
    if (this.phase === 'forbidden' || this.phase === 'disposed') return
    this.end(forbidden ? 'forbidden' : 'idle')
    this.actions.report(forbidden ? 'error' : 'closed')
  }

  dispose(): void {
    this.end('disposed')
  }

  private begin(): void {
    this.end('connecting')
    const attempt = new SocketRecoveryAttempt(++this.attempts, ++this.runs)
    this.attempt = attempt
    // Else the user would lose the way to try again, each time that the client does.
    if (attempt.run <= patientRuns) this.actions.report('connecting')
    this.running = this.run(attempt)
  }

  /** Never throws. An attempt that was ended meanwhile changes nothing any more. */
  private async run(attempt: SocketRecoveryAttempt): Promise<void> {
    try {
      await within(runTimeout, this.actions.connect(attempt))
    } catch (error) {
      if (attempt.isValid) this.actions.onError(error)
      attempt.hasFailed = true
    }
    if (!attempt.isValid) return
    if (attempt.hasFailed) this.retry()
    else if (this.phase === 'connecting') this.phase = 'syncing'
  }

  private retry(): void {
    const isHard = this.runs >= patientRuns
    this.end(isHard ? 'idle' : 'waiting')
    this.actions.report(isHard ? 'retryExhausted' : 'connecting')
    this.timer = setTimeout(() => this.begin(), SocketReconnectPolicy.nextDelay(this.runs))
  }

  /** Whatever was going on is over before anything else begins. */
  private end(next: Phase): void {
    this.phase = next
    clearTimeout(this.timer)
    this.attempt?.invalidate()
    this.attempt = null
    this.actions.close()
  }
}

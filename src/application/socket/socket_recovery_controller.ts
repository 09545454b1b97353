import { within } from '@/platform/promises/within'
import type { GateStateType } from './event_gate'
import { SocketReconnectPolicy } from './socket_reconnect_policy'

/** After this many failures in a row, the user is told, and can start an attempt, too. */
const patientRuns = 5
const runTimeout = 10_000

/** One attempt to connect, and the connection that results from it. */
export class SocketRecoveryAttempt {
  /** Whether the attempt has failed while its connection was still being made. */
  hasFailed = false
  private valid = true

  constructor(
    /** The number of this attempt among all attempts. */
    readonly id: number,
    /** The number of this attempt since the last success or call of `start`, from 1. */
    readonly run: number,
  ) {}

  /** Turns false as soon as the attempt has ended, for example because another one replaces it, and stays so. */
  get isValid(): boolean {
    return this.valid
  }

  invalidate(): void {
    this.valid = false
  }
}

export interface RecoveryActions {
  connect(attempt: SocketRecoveryAttempt): Promise<void>
  close(): void
  report(state: GateStateType): void
  onError(error: unknown): void
}

/**
 * - `idle`: not started, or stopped. Also between retries after many failures, when `start` can begin one at once.
 * - `connecting`: a connection is being made.
 * - `syncing`: the connection is established, and `ready` or `failed` will be called.
 * - `ready`: the connection is up to date and in use.
 * - `waiting`: the next retry will begin soon.
 * - `forbidden`, `disposed`: there are no more retries.
 */
type Phase = 'idle' | 'connecting' | 'syncing' | 'ready' | 'waiting' | 'forbidden' | 'disposed'

/** Decides when an account connects again: after growing pauses, until it succeeds or is stopped. */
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

  /**
   * Connects anew, unless it is trying already, about to retry, or has ended for good. Resolves when the latest attempt
   * has connected or failed.
   */
  start(): Promise<void> {
    if (this.phase === 'idle' || this.phase === 'ready') {
      this.runs = 0
      this.begin()
    }
    return this.running
  }

  /** Called when the connection is up to date and in use. */
  ready(): void {
    if (this.phase !== 'connecting' && this.phase !== 'syncing') return
    this.phase = 'ready'
    this.runs = 0
  }

  /** Called when the connection was lost or cannot be used. */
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
    // Later attempts are not reported. Otherwise the user's way to try again would disappear with each of them.
    if (attempt.run <= patientRuns) this.actions.report('connecting')
    this.running = this.run(attempt)
  }

  /** Never throws. The result of an attempt that was ended meanwhile is ignored. */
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

  /** Ends the current attempt, its connection and the timer, and begins the next phase. */
  private end(next: Phase): void {
    this.phase = next
    clearTimeout(this.timer)
    this.attempt?.invalidate()
    this.attempt = null
    this.actions.close()
  }
}

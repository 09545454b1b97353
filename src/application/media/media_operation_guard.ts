import { type Observable, Subject } from 'rxjs'
import { type Result, success } from '@/core/errors/result'

interface Attempt {
  readonly cancel: AbortController
  readonly result: Promise<Result<void>>
}

/** Moves the file of each message once at a time, whoever asks for it. */
export class MediaOperationGuard {
  /** By the messages' local ids: the last attempt that was asked for, which may wait for a cancelled one. */
  private readonly attempts = new Map<number, Attempt>()
  private readonly endings = new Subject<number>()

  /** The messages for which nothing runs any more, or nothing that is wanted. */
  readonly ended: Observable<number> = this.endings

  /**
   * Joins the attempt that runs for this message, or begins one, once a cancelled one has let go of the file. An
   * attempt decides by itself where it stops when asked to; cancelled, it is a success.
   */
  run(messageId: number, operation: (signal: AbortSignal) => Promise<Result<void>>): Promise<Result<void>> {
    const last = this.attempts.get(messageId)
    if (last && !last.cancel.signal.aborted) return last.result
    const cancel = new AbortController()
    const result = this.attempt(messageId, cancel.signal, operation, last?.result)
    this.attempts.set(messageId, { cancel, result })
    return result
  }

  /** Nobody hears of the attempt from now on. Settles when it touches its files no more. */
  async cancel(messageId: number): Promise<void> {
    const attempt = this.attempts.get(messageId)
    if (!attempt) return
    attempt.cancel.abort()
    this.endings.next(messageId)
    await attempt.result
  }

  isRunning(messageId: number): boolean {
    return this.attempts.get(messageId)?.cancel.signal.aborted === false
  }

  private async attempt(
    messageId: number,
    signal: AbortSignal,
    operation: (signal: AbortSignal) => Promise<Result<void>>,
    before: Promise<unknown> | undefined,
  ): Promise<Result<void>> {
    await before
    const result = signal.aborted ? success() : await operation(signal)
    if (this.attempts.get(messageId)?.cancel.signal === signal) this.attempts.delete(messageId)
    if (signal.aborted) return success()
    this.endings.next(messageId)
    return result
  }
}

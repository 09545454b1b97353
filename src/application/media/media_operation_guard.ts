import { type Observable, Subject } from 'rxjs'
import { type Result, success } from '@/core/errors/result'

interface Attempt {
  readonly cancel: AbortController
  readonly result: Promise<Result<void>>
}

/**
 * Moves each file once at a time, whoever asks for it. A key says to what it belongs: for a message its local id.
 */
export class MediaOperationGuard<Key extends string | number = number> {
  /** The last attempts that were asked for, which may wait for a cancelled one. */
  private readonly attempts = new Map<Key, Attempt>()
  private readonly endings = new Subject<Key>()

  /** Those for which nothing runs any more, or nothing that is wanted. */
  readonly ended: Observable<Key> = this.endings

  /**
   * Joins the attempt that runs for this key, or begins one, once a cancelled one has let go of the file. An
   * attempt decides by itself where it stops when asked to; cancelled, it is a success.
   */
  run(key: Key, operation: (signal: AbortSignal) => Promise<Result<void>>): Promise<Result<void>> {
    const last = this.attempts.get(key)
    if (last && !last.cancel.signal.aborted) return last.result
    const cancel = new AbortController()
    const result = this.attempt(key, cancel.signal, operation, last?.result)
    this.attempts.set(key, { cancel, result })
    return result
  }

  /** Nobody hears of the attempt from now on. Settles when it touches its files no more. */
  async cancel(key: Key): Promise<void> {
    const attempt = this.attempts.get(key)
    if (!attempt) return
    attempt.cancel.abort()
    this.endings.next(key)
    await attempt.result
  }

  isRunning(key: Key): boolean {
    return this.attempts.get(key)?.cancel.signal.aborted === false
  }

  private async attempt(
    key: Key,
    signal: AbortSignal,
    operation: (signal: AbortSignal) => Promise<Result<void>>,
    before: Promise<unknown> | undefined,
  ): Promise<Result<void>> {
    await before
    const result = signal.aborted ? success() : await operation(signal)
    if (this.attempts.get(key)?.cancel.signal === signal) this.attempts.delete(key)
    if (signal.aborted) return success()
    this.endings.next(key)
    return result
  }
}

import { type Observable, Subject } from 'rxjs'
import { type Result, success } from '@/core/errors/result'

interface Attempt {
  readonly cancel: AbortController
  readonly result: Promise<Result<void>>
}

/** Transfers each file only once at a time, whoever asks for it. For a message, the key is its local id. */
export class MediaOperationGuard<Key extends string | number = number> {
  /** The latest attempt for each key. It may still be waiting for a cancelled one to end. */
  private readonly attempts = new Map<Key, Attempt>()
  private readonly endings = new Subject<Key>()

  /** Emits a key when its attempt has ended or was cancelled. */
  readonly ended: Observable<Key> = this.endings

  /**
   * Joins the running attempt for this key. If there is none, starts one, as soon as a cancelled one no longer uses the
   * file. The operation decides where it stops after a cancellation, which counts as a success.
   */
  run(key: Key, operation: (signal: AbortSignal) => Promise<Result<void>>): Promise<Result<void>> {
    const last = this.attempts.get(key)
    if (last && !last.cancel.signal.aborted) return last.result
    const cancel = new AbortController()
    const result = this.attempt(key, cancel.signal, operation, last?.result)
    this.attempts.set(key, { cancel, result })
    return result
  }

  /** Cancels the attempt, which counts as ended at once. Resolves when it no longer uses its files. */
  async cancel(key: Key): Promise<void> {
    const attempt = this.attempts.get(key)
    if (!attempt) return
    attempt.cancel.abort()
    this.endings.next(key)
    await attempt.result
  }

  /** Whether an attempt may still use its files, even if it was cancelled. */
  usesFiles(key: Key): boolean {
    return this.attempts.has(key)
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

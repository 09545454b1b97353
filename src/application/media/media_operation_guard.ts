import { type Observable, Subject } from 'rxjs'
import type { Result } from '@/core/errors/result'

interface Attempt {
  readonly cancel: AbortController
  readonly result: Promise<Result<void>>
}

/** Prepares and sends the file of each message at most once at a time, whoever asks for it. */
export class MediaOperationGuard {
  /** By the messages' local ids. */
  private readonly attempts = new Map<number, Attempt>()
  private readonly endings = new Subject<number>()

  /** The message for which nothing runs any more, whatever has come of it. */
  readonly ended: Observable<number> = this.endings

  /** Joins the attempt that runs for this message, or begins one, which decides by itself where it stops when asked to. */
  run(messageId: number, operation: (signal: AbortSignal) => Promise<Result<void>>): Promise<Result<void>> {
    const running = this.attempts.get(messageId)
    if (running) return running.result
    const cancel = new AbortController()
    const result = operation(cancel.signal).finally(() => {
      // After a cancellation another attempt may have taken the place.
      if (this.attempts.get(messageId)?.cancel !== cancel) return
      this.attempts.delete(messageId)
      this.endings.next(messageId)
    })
    this.attempts.set(messageId, { cancel, result })
    return result
  }

  cancel(messageId: number): void {
    const attempt = this.attempts.get(messageId)
    if (!attempt) return
    attempt.cancel.abort()
    this.attempts.delete(messageId)
    this.endings.next(messageId)
  }

  isRunning(messageId: number): boolean {
    return this.attempts.has(messageId)
  }
}

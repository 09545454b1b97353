import type { Result } from '@/core/errors/result'

/** Tells running work that nobody wants it any more. The work itself decides where it stops. */
export interface MediaOperationSignal {
  readonly isCancelled: boolean
}

interface Attempt {
  readonly signal: { isCancelled: boolean }
  readonly result: Promise<Result<void>>
}

/** Prepares and sends the file of each message at most once at a time, whoever asks for it. */
export class MediaOperationGuard {
  /** By the messages' local ids. */
  private readonly attempts = new Map<number, Attempt>()

  /** Joins the attempt that runs for this message, or begins one. */
  run(
    messageId: number,
    operation: (signal: MediaOperationSignal) => Promise<Result<void>>,
  ): Promise<Result<void>> {
    const running = this.attempts.get(messageId)
    if (running) return running.result
    const signal = { isCancelled: false }
    const result = operation(signal).finally(() => {
      // After a cancellation another attempt may have taken the place.
      if (this.attempts.get(messageId)?.signal === signal) this.attempts.delete(messageId)
    })
    this.attempts.set(messageId, { signal, result })
    return result
  }

  cancel(messageId: number): void {
    const attempt = this.attempts.get(messageId)
    if (!attempt) return
    attempt.signal.isCancelled = true
    this.attempts.delete(messageId)
  }

  isRunning(messageId: number): boolean {
    return this.attempts.has(messageId)
  }
}

import type { ErrorContext } from './error_sink'
import type { Failure } from './failure'
import type { Result } from './result'

/** Runs work and reports what it throws, under the operation's name ("UserSettingRepository.upsert"). */
export abstract class Guard {
  /** Never throws: an error becomes a failure, through `onError` or the default mapper. */
  abstract runAsync<T>(
    action: () => Promise<T>,
    options?: { context?: string; onError?: (error: unknown) => Failure },
  ): Promise<Result<T>>

  /** The caller sees the error too. */
  abstract observe<T>(action: () => Promise<T>, operation: string): Promise<T>

  /** Reports an error that was caught elsewhere. */
  abstract capture(error: unknown, operation: string, extra?: ErrorContext): void

  /** For work that nobody waits for: reports the error and completes. */
  abstract runBoundary(action: () => Promise<void>, context: string): Promise<void>
}

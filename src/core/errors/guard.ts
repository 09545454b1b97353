import type { ErrorContext } from './error_sink'
import type { Failure } from './failure'
import type { Result } from './result'

/** Runs asynchronous work and reports errors under the operation's name ("UserSettingRepository.upsert"). */
export abstract class Guard {
  /** Never throws: converts an error into a failure, with `onError` or the default mapper. */
  abstract runAsync<T>(
    action: () => Promise<T>,
    options?: { context?: string; onError?: (error: unknown) => Failure },
  ): Promise<Result<T>>

  /** Reports an error and throws it again. */
  abstract observe<T>(action: () => Promise<T>, operation: string): Promise<T>

  /** Reports an error that was caught elsewhere. */
  abstract capture(error: unknown, operation: string, extra?: ErrorContext): void

  /** For work whose caller does not wait for it: reports an error and resolves all the same. */
  abstract runBoundary(action: () => Promise<void>, context: string): Promise<void>
}

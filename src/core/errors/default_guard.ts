import { defaultErrorMapper } from './default_error_mapper'
import type { ErrorContext, ErrorSink } from './error_sink'
import type { Failure } from './failure'
import { Guard } from './guard'
import { failed, type Result, success } from './result'

export class DefaultGuard extends Guard {
  constructor(private readonly sink: ErrorSink) {
    super()
  }

  async runAsync<T>(
    action: () => Promise<T>,
    {
      context,
      onError = defaultErrorMapper,
    }: { context?: string; onError?: (error: unknown) => Failure } = {},
  ): Promise<Result<T>> {
    try {
      return success(await action())
    } catch (error) {
      this.sink.capture(error, origin(context))
      return failed(onError(error))
    }
  }

  async observe<T>(action: () => Promise<T>, operation: string): Promise<T> {
    try {
      return await action()
    } catch (error) {
      this.sink.capture(error, origin(operation))
      throw error
    }
  }

  capture(error: unknown, operation: string, extra: ErrorContext = {}): void {
    this.sink.capture(error, origin(operation), { context: extra })
  }

  async runBoundary(action: () => Promise<void>, context: string): Promise<void> {
    try {
      await action()
    } catch (error) {
      this.sink.capture(error, origin(context))
    }
  }
}

function origin(context: string | undefined): string {
  return context === undefined ? 'Guard' : `Guard:${context}`
}

import type { ErrorSink } from './error_sink'

/** Passes uncaught errors on to the sink. The browser still shows them in its console. */
export class GlobalErrorHandler {
  constructor(private readonly sink: ErrorSink) {}

  /** Calling it again has no effect. */
  install(): void {
    window.addEventListener('error', this.onError)
    window.addEventListener('unhandledrejection', this.onRejection)
  }

  /**
   * For error boundaries: reports an error that was thrown while a view was rendered, with the components around it.
   */
  onViewError(error: unknown, componentStack: string): void {
    this.sink.capture(error, 'ErrorBoundary', { context: { library: 'react', phase: componentStack.trim() } })
  }

  private readonly onError = ({ error }: ErrorEvent) => {
    // Warnings about the layout, and errors in scripts of other origins, come without an error object.
    if (error) this.sink.capture(error, 'window.error', { isFatal: true })
  }

  private readonly onRejection = ({ reason }: PromiseRejectionEvent) => {
    this.sink.capture(reason, 'window.unhandledrejection', { isFatal: true })
  }
}

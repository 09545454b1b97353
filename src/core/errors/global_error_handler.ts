import type { ErrorSink } from './error_sink'

/** Hands the sink what nothing else has caught. The browser still shows these errors in its console. */
export class GlobalErrorHandler {
  constructor(private readonly sink: ErrorSink) {}

  /** To call it again changes nothing. */
  install(): void {
    window.addEventListener('error', this.onError)
    window.addEventListener('unhandledrejection', this.onRejection)
  }

  /** For error boundaries: an error while a view was built, and the components around it. */
  onViewError(error: unknown, componentStack: string): void {
    this.sink.capture(error, 'ErrorBoundary', { context: { library: 'react', phase: componentStack.trim() } })
  }

  private readonly onError = ({ error }: ErrorEvent) => {
    // The browser's own notices (about layout, about foreign scripts) come without an error.
    if (error) this.sink.capture(error, 'window.error', { isFatal: true })
  }

  private readonly onRejection = ({ reason }: PromiseRejectionEvent) => {
    this.sink.capture(reason, 'window.unhandledrejection', { isFatal: true })
  }
}

/** What else is known about an error. Plain values only: every report must find its way into JSON. */
export type ErrorContext = Readonly<Record<string, string | number | boolean | null>>

/** Where every error ends that some code caught and does not own. */
export abstract class ErrorSink {
  /** Returns at once and never throws. `origin` says where the error was caught. */
  abstract capture(
    error: unknown,
    origin: string,
    options?: { context?: ErrorContext; isFatal?: boolean },
  ): void
}

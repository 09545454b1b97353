/** Further details about an error. Plain values only, because reports are converted to JSON. */
export type ErrorContext = Readonly<Record<string, string | number | boolean | null>>

/** Receives errors that were caught anywhere in the application, in order to report them. */
export abstract class ErrorSink {
  /** Returns at once and never throws. `origin` says where the error was caught. */
  abstract capture(
    error: unknown,
    origin: string,
    options?: { context?: ErrorContext; isFatal?: boolean },
  ): void
}

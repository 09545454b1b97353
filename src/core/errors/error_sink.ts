/** Where every error ends that some code caught and does not own. */
export abstract class ErrorSink {
  /** Returns at once and never throws. `origin` says where the error was caught. */
  abstract capture(
    error: unknown,
    origin: string,
    options?: { context?: Readonly<Record<string, unknown>>; isFatal?: boolean },
  ): void
}

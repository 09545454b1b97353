import { AccountContext } from '@/core/context/account_context'
import { classifyError } from './error_classifier'
import { type ErrorContext, ErrorSink } from './error_sink'

const maxReports = 200

/** An error to be reported, with the place where it was caught and the account that it concerns. */
export interface CapturedError {
  error: unknown
  origin: string
  level: 'warning' | 'error'
  isFatal: boolean
  accountId: string | null
  context: ErrorContext
}

/** Ignores expected errors and reports the others, at most 200 in one run of the application. */
export class DefaultErrorSink extends ErrorSink {
  private isCapturing = false
  private reports = 0
  /**
   * The errors reported so far. Several guards can catch the same error, and the first one knows best where it
   * occurred.
   */
  private readonly reported = new WeakSet<object>()

  constructor(
    private readonly report: (captured: CapturedError) => Promise<unknown>,
    /** Returns the account on screen, for errors that occur outside of an `AccountContext`. */
    private readonly signedInAccountId: () => string | null,
  ) {
    super()
  }

  capture(
    error: unknown,
    origin: string,
    { context = {}, isFatal = false }: { context?: ErrorContext; isFatal?: boolean } = {},
  ): void {
    // Ignores errors that reporting itself causes: they would lead to an endless loop.
    if (this.isCapturing) return
    this.isCapturing = true
    try {
      const disposition = classifyError(error)
      if (disposition === 'expected' || this.reports >= maxReports) return
      if (typeof error === 'object' && error !== null) {
        if (this.reported.has(error)) return
        this.reported.add(error)
      }
      this.reports++
      const level = disposition === 'degraded' ? 'warning' : 'error'
      const accountId = this.accountId()
      const captured: CapturedError = { error, origin, level, isFatal, accountId, context }
      const send = () => this.report(captured).catch(ignore)
      if (accountId === null) send()
      else AccountContext.run(accountId, send)
    } catch {
      // The reporting itself has failed, so this error cannot be reported either.
    } finally {
      this.isCapturing = false
    }
  }

  private accountId(): string | null {
    try {
      return AccountContext.currentIdOrNull ?? this.signedInAccountId()
    } catch {
      // Early during the start, the application does not know yet who is signed in.
      return null
    }
  }
}

/** Handles the rejection of a report, because an unhandled one would be reported as the next error. */
function ignore(): void {}

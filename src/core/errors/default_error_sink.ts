import { AccountContext } from '@/core/context/account_context'
import { classifyError } from './error_classifier'
import { type ErrorContext, ErrorSink } from './error_sink'

const maxReports = 200

/** An error that deserves a report, with where and for whom it happened. */
export interface CapturedError {
  error: unknown
  origin: string
  level: 'warning' | 'error'
  isFatal: boolean
  accountId: string | null
  context: ErrorContext
}

/** Drops what is expected and hands on the rest, at most 200 errors in one run of the application. */
export class DefaultErrorSink extends ErrorSink {
  private isCapturing = false
  private reports = 0
  /** On its way up an error meets several guards; the first one knows best where it comes from. */
  private readonly reported = new WeakSet<object>()

  constructor(
    private readonly report: (captured: CapturedError) => Promise<unknown>,
    /** For errors outside of any account's work. */
    private readonly signedInAccountId: () => string | null,
  ) {
    super()
  }

  capture(
    error: unknown,
    origin: string,
    { context = {}, isFatal = false }: { context?: ErrorContext; isFatal?: boolean } = {},
  ): void {
    // An error that comes from the capturing itself would go round in circles.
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
      // There is nowhere left to report to.
    } finally {
      this.isCapturing = false
    }
  }

  private accountId(): string | null {
    try {
      return AccountContext.currentIdOrNull ?? this.signedInAccountId()
    } catch {
      // Early in the start nobody knows yet who is signed in.
      return null
    }
  }
}

/** A report that fails must not become the next error. */
function ignore(): void {}

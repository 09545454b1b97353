import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import type { ClientErrorRepository } from '@/domain/errors/client_error_repository'

const maxWaiting = 30

/** Delivers error reports. The newest of those that got no answer wait in memory until a later report gets through. */
export class ErrorReportQueueService {
  /** Oldest first. */
  private waiting: readonly ClientErrorReport[] = []
  private isFlushing = false

  constructor(private readonly repository: ClientErrorRepository) {}

  async deliver(report: ClientErrorReport): Promise<void> {
    const result = await this.repository.report(report)
    if (result.ok) void this.flush()
    else if (isWorthAnotherAttempt(result)) this.waiting = enqueue(this.waiting, report)
  }

  private async flush(): Promise<void> {
    if (this.isFlushing || this.waiting.length === 0) return
    this.isFlushing = true
    const batch = this.waiting
    this.waiting = []
    const send = () => this.repository.reportBatch(batch)
    const accountId = batch.find((report) => report.accountId)?.accountId
    const result = await (accountId ? AccountContext.run(accountId, send) : send())
    if (isWorthAnotherAttempt(result)) this.waiting = newest([...batch, ...this.waiting])
    this.isFlushing = false
  }
}

/** Adds a report. If the same error is waiting already, only its count is raised. */
function enqueue(
  waiting: readonly ClientErrorReport[],
  report: ClientErrorReport,
): readonly ClientErrorReport[] {
  const index = waiting.findIndex(({ fingerprint }) => fingerprint === report.fingerprint)
  const known = waiting[index]
  return known
    ? waiting.with(index, { ...known, occurrenceCount: known.occurrenceCount + 1 })
    : newest([...waiting, report])
}

function newest(reports: ClientErrorReport[]): ClientErrorReport[] {
  return reports.slice(-maxWaiting)
}

function isWorthAnotherAttempt(result: Result<void>): boolean {
  return !result.ok && result.failure instanceof NetworkFailure
}

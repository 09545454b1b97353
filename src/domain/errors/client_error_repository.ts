import type { Result } from '@/core/errors/result'
import type { ClientErrorReport } from './client_error_report'

/**
 * Sends error reports to the platform service. Only a `NetworkFailure` is worth another attempt; after any other
 * failure, the reports are dropped.
 */
export abstract class ClientErrorRepository {
  abstract report(report: ClientErrorReport): Promise<Result<void>>
  abstract reportBatch(reports: readonly ClientErrorReport[]): Promise<Result<void>>
}

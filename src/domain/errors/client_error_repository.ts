import type { Result } from '@/core/errors/result'
import type { ClientErrorReport } from './client_error_report'

/**
 * Sends error reports to the platform service. Only a `NetworkFailure` is worth another attempt; any other one
 * means that the reports will never be accepted.
 */
export abstract class ClientErrorRepository {
  abstract report(report: ClientErrorReport): Promise<Result<void>>
  abstract reportBatch(reports: readonly ClientErrorReport[]): Promise<Result<void>>
}

import { type Failure, NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import {
  NetworkException,
  RateLimitException,
  UnknownServerException,
} from '@/core/exceptions/server_exception'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { ClientErrorRepository } from '@/domain/errors/client_error_repository'
import type { PlatformRemoteDataSource } from './platform_remote_data_source'

/** Does not use `Guard`, because that would report a failed report as a new error. */
export class ClientErrorRepositoryImpl extends ClientErrorRepository {
  constructor(private readonly remote: PlatformRemoteDataSource) {
    super()
  }

  report(report: ClientErrorReport): Promise<Result<void>> {
    return attempt(() => this.remote.reportError(report))
  }

  reportBatch(reports: readonly ClientErrorReport[]): Promise<Result<void>> {
    return attempt(() => this.remote.reportErrorBatch(reports))
  }
}

async function attempt(send: () => Promise<void>): Promise<Result<void>> {
  try {
    return success(await send())
  } catch (error) {
    return failed(toFailure(error))
  }
}

function toFailure(error: unknown): Failure {
  const mayPass =
    error instanceof NetworkException ||
    error instanceof RateLimitException ||
    (error instanceof UnknownServerException && (error.statusCode ?? 0) >= 500)
  return mayPass ? new NetworkFailure() : new ValidationFailure()
}

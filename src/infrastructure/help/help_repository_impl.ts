import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import { HelpRepository, type ReportEvidence, type SubmissionOptions } from '@/domain/help/help_repository'
import type { HelpHistory, HelpKind, Report, SupportRequest } from '@/domain/help/help_submission'
import { whileCurrent } from '@/platform/promises/while_current'
import type { HelpRemoteDataSource } from './help_remote_data_source'

export class HelpRepositoryImpl extends HelpRepository {
  constructor(
    private readonly remote: HelpRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  requestSupport(request: SupportRequest, options: SubmissionOptions): Promise<Result<void>> {
    return this.run('requestSupport', () => this.remote.requestSupport(request, options))
  }

  report(report: Report, options: SubmissionOptions): Promise<Result<void>> {
    return this.run('report', () => this.remote.report(report, options))
  }

  uploadEvidence(
    evidence: ReportEvidence,
    isWanted: () => boolean,
    options: SubmissionOptions,
  ): Promise<Result<string>> {
    const still = whileCurrent(isWanted)
    const { cancelToken } = options
    return this.run('uploadEvidence', async () => {
      const { fileId, uploadUrl } = await still(this.remote.announceEvidence(evidence, options))
      if (uploadUrl === null) return fileId
      await still(this.remote.sendEvidence(uploadUrl, evidence, cancelToken))
      const completedId = await still(this.remote.completeEvidence(fileId, cancelToken))
      if (completedId !== fileId) throw new Error('Evidence completion returned a different file')
      return fileId
    })
  }

  getHistory(kind: HelpKind, page: number, cancelToken: CancellationToken): Promise<Result<HelpHistory>> {
    return this.run('getHistory', () => this.remote.getHistory(kind, page, cancelToken))
  }

  private run<T>(operation: string, work: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(work, { context: `HelpRepository.${operation}` })
  }
}

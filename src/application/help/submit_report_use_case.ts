import type { ReportMedia } from '@/application/chat/files/prepare_report_media_use_case'
import { mapResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { HelpRepository, SubmissionOptions } from '@/domain/help/help_repository'
import type { Report } from '@/domain/help/help_submission'

export interface ReportSubmission {
  readonly report: Report
  readonly options: SubmissionOptions
  /** Returns false once the content has disappeared or the page was closed: then nothing may be sent any more. */
  readonly isAvailable: () => boolean
  /** Loads the decrypted file of the reported message. */
  readonly loadMedia?: (isWanted: () => boolean) => Promise<Result<ReportMedia | null>>
}

/** Sends a report, together with the file of the reported message if there is one. */
export class SubmitReportUseCase extends AccountUseCase<'sent' | 'unavailable', ReportSubmission> {
  constructor(private readonly help: Pick<HelpRepository, 'report' | 'uploadEvidence'>) {
    super()
  }

  protected async execute(submission: ReportSubmission): Promise<Result<'sent' | 'unavailable'>> {
    const { isAvailable, loadMedia } = submission
    const loaded = (await loadMedia?.(isAvailable)) ?? success(null)
    if (!loaded.ok) return isAvailable() ? loaded : success('unavailable')
    const media = loaded.value
    try {
      if ((loadMedia && !media) || !isAvailable()) return success('unavailable')
      const sent = await this.send(submission, media)
      return sent.ok || isAvailable() ? sent : success('unavailable')
    } finally {
      media?.clear()
    }
  }

  private async send(
    { report, options, isAvailable }: ReportSubmission,
    media: ReportMedia | null,
  ): Promise<Result<'sent' | 'unavailable'>> {
    let evidenceFileId: string | undefined
    if (media && report.messageType) {
      const { mimeType: contentType, bytes } = media
      const evidence = { messageType: report.messageType, contentType, bytes }
      const uploaded = await this.help.uploadEvidence(evidence, isAvailable, options)
      if (!uploaded.ok) return uploaded
      evidenceFileId = uploaded.value
    }
    if (!isAvailable()) return success('unavailable')
    return mapResult(await this.help.report({ ...report, evidenceFileId }, options), () => 'sent')
  }
}

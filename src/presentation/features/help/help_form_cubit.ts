import type { ReportMedia } from '@/application/chat/files/prepare_report_media_use_case'
import type { SubmitReportUseCase } from '@/application/help/submit_report_use_case'
import { toldAs } from '@/core/errors/failure'
import { mapResult, type Result } from '@/core/errors/result'
import { CancellationToken } from '@/core/network/cancellation_token'
import type { TextKey } from '@/core/texts/text_table'
import type { HelpRepository, SubmissionOptions } from '@/domain/help/help_repository'
import type { ReportReason, SupportRequest } from '@/domain/help/help_submission'
import { Cubit } from '@/platform/state_holders/cubit'
import { describeTarget, type ReportTarget } from '@/presentation/shared/help/report_target'

export interface HelpFormServices {
  readonly help: Pick<HelpRepository, 'requestSupport'>
  readonly reports: Pick<SubmitReportUseCase, 'call'>
  /** Loads the decrypted file of a message; null if a later attempt would not help either. */
  readonly loadMedia: (localId: number, isWanted: () => boolean) => Promise<Result<ReportMedia | null>>
}

export interface HelpFormState {
  readonly isSending: boolean
  /** Whether the message can no longer be reported, for example because it was deleted or changed. */
  readonly isUnavailable: boolean
}

/** Sends support requests and reports to the operators, and announces the outcome. */
export class HelpFormCubit extends Cubit<HelpFormState, TextKey> {
  private readonly cancelToken = new CancellationToken()
  /**
   * The last submission and its idempotency key. If the same content is sent again, it gets the same key and counts
   * once.
   */
  private last = { content: '', key: '' }

  constructor(
    private readonly accountId: string,
    private readonly services: HelpFormServices,
  ) {
    super({ isSending: false, isUnavailable: false })
    this.own(() => {
      this.cancelToken.cancel()
      this.last = { content: '', key: '' }
    })
  }

  readonly requestSupport = (request: SupportRequest): Promise<void> =>
    this.submit(request, async (options) =>
      mapResult(await this.services.help.requestSupport(request, options), () => 'sent'),
    )

  readonly report = async (
    target: ReportTarget,
    words: { reason: ReportReason; description: string },
  ): Promise<void> => {
    const isMessage = target.type === 'Message'
    const isAvailable = () => !this.isClosed && (!isMessage || Boolean(target.read()?.trim()))
    if (!isAvailable()) return this.patch({ isUnavailable: true })
    const report = { ...words, ...describeTarget(target) }
    const loadMedia =
      isMessage && target.messageType !== 'Text'
        ? (isWanted: () => boolean) => this.services.loadMedia(target.localId, isWanted)
        : undefined
    await this.submit(report, (options) =>
      this.services.reports.call(this.accountId, { report, options, isAvailable, loadMedia }),
    )
  }

  private async submit(
    content: object,
    send: (options: SubmissionOptions) => Promise<Result<'sent' | 'unavailable'>>,
  ): Promise<void> {
    if (this.state.isSending) return
    this.emit({ isSending: true, isUnavailable: false })
    const text = JSON.stringify(content)
    if (this.last.content !== text) this.last = { content: text, key: crypto.randomUUID() }
    const sent = await send({ submissionKey: this.last.key, cancelToken: this.cancelToken })
    this.emit({ isSending: false, isUnavailable: sent.ok && sent.value === 'unavailable' })
    if (!sent.ok) this.announce(toldAs(sent.failure, 'help.failed'))
    else if (sent.value === 'sent') this.announce('help.sent')
  }
}

import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { HelpHistory, HelpKind, Report, ReportedMessageType, SupportRequest } from './help_submission'

/** With the same key, a submission that is sent again counts once. */
export interface SubmissionOptions {
  readonly submissionKey: string
  readonly cancelToken: CancellationToken
}

export interface ReportEvidence {
  readonly messageType: ReportedMessageType
  readonly contentType: string
  readonly bytes: Uint8Array<ArrayBuffer>
}

/** What the account's user writes to the operators. */
export abstract class HelpRepository {
  abstract requestSupport(request: SupportRequest, options: SubmissionOptions): Promise<Result<void>>
  abstract report(report: Report, options: SubmissionOptions): Promise<Result<void>>

  /** Gives the operators the open file of a message; answers its id. Ends once `isWanted` turns false. */
  abstract uploadEvidence(
    evidence: ReportEvidence,
    isWanted: () => boolean,
    options: SubmissionOptions,
  ): Promise<Result<string>>

  /** Pages count from 1. */
  abstract getHistory(
    kind: HelpKind,
    page: number,
    cancelToken: CancellationToken,
  ): Promise<Result<HelpHistory>>
}

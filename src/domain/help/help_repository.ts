import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { HelpHistory, HelpKind, Report, ReportedMessageType, SupportRequest } from './help_submission'

/** If a submission is sent again with the same key, it counts only once. */
export interface SubmissionOptions {
  readonly submissionKey: string
  readonly cancelToken: CancellationToken
}

export interface ReportEvidence {
  readonly messageType: ReportedMessageType
  readonly contentType: string
  readonly bytes: Uint8Array<ArrayBuffer>
}

/** Sends the user's support requests and reports to the operators, and lists earlier ones. */
export abstract class HelpRepository {
  abstract requestSupport(request: SupportRequest, options: SubmissionOptions): Promise<Result<void>>
  abstract report(report: Report, options: SubmissionOptions): Promise<Result<void>>

  /** Uploads the decrypted file of a message as evidence, and returns its id. Stops when `isWanted` returns false. */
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

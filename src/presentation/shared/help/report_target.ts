import type { Observable } from 'rxjs'
import type { Report, ReportedMessageType } from '@/domain/help/help_submission'

/** What a report is about. */
export type ReportTarget =
  | { readonly type: 'PersonalProfile'; readonly userId: string }
  | {
      readonly type: 'SportsProfile'
      readonly userId: string
      readonly categoryId: string
      readonly role: 'Mentor' | 'Member'
    }
  | ReportedMessage

/** A message, as it was when the user began to report it. */
export interface ReportedMessage {
  readonly type: 'Message'
  /** The author of the message. */
  readonly userId: string
  readonly localId: number
  readonly messageId: string
  readonly revision: number
  readonly sentAt: number
  readonly messageType: ReportedMessageType
  readonly isTimed: boolean
  /**
   * Returns the text of the message; null once the message was edited or is gone. For a file, the text is not used,
   * only whether it is null.
   */
  readonly read: () => string | null
  /** Emits when the message may have changed. */
  readonly changes: Observable<unknown>
}

/** Returns a report without the part that the user writes. */
export function describeTarget(target: ReportTarget): Omit<Report, 'reason' | 'description'> {
  const { type, userId: targetUserId } = target
  const isSports = type === 'SportsProfile'
  const isMessage = type === 'Message'
  return {
    type,
    targetUserId,
    categoryId: isSports ? target.categoryId : null,
    targetRole: isSports ? target.role : null,
    messageId: isMessage ? target.messageId : null,
    observedRevision: isMessage ? target.revision : null,
    observedSentAtUtc: isMessage ? new Date(target.sentAt) : null,
    ...(isMessage && { messageType: target.messageType, evidenceConsent: true }),
    ...(isMessage && target.messageType === 'Text' && { messageContent: target.read() ?? '' }),
  }
}

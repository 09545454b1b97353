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

/** A message as its reader has seen it when reporting it. */
export interface ReportedMessage {
  readonly type: 'Message'
  /** Who has written it. */
  readonly userId: string
  readonly localId: number
  readonly messageId: string
  readonly revision: number
  readonly sentAt: number
  readonly messageType: ReportedMessageType
  readonly isTimed: boolean
  /** Its words; null once it has gone or changed. Those of a file mean nothing, but are there as long as it is. */
  readonly read: () => string | null
  /** Something may have happened to it. */
  readonly changes: Observable<unknown>
}

/** All of a report but what its writer says. */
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

/** The kinds of support requests. */
export const supportTypes = ['Suggestion', 'Feedback', 'Problem', 'Complaint'] as const

export interface SupportRequest {
  readonly type: (typeof supportTypes)[number]
  readonly subject: string
  readonly description: string
}

/** What can be reported, and for which reasons. */
export const reportReasons = {
  PersonalProfile: [
    'InappropriateProfileContent',
    'FakeIdentity',
    'Impersonation',
    'Fraud',
    'Spam',
    'BotOrSuspiciousAccount',
    'Other',
  ],
  SportsProfile: [
    'MisleadingInformation',
    'FakeQualifications',
    'UnprofessionalBehavior',
    'Fraud',
    'InappropriateContent',
    'Spam',
    'Other',
  ],
  Message: ['Spam', 'Fraud', 'Harassment', 'Threat', 'InappropriateContent', 'Other'],
} as const

export type ReportType = keyof typeof reportReasons
export type ReportReason = (typeof reportReasons)[ReportType][number]

/** The kinds of messages, as reports name them. */
export type ReportedMessageType = 'Text' | 'Voice' | 'Image' | 'Video'

export interface Report {
  readonly description: string
  readonly reason: ReportReason
  readonly type: ReportType
  readonly targetUserId: string
  /** The category and role of a reported sports profile; null for other reports. */
  readonly categoryId: string | null
  readonly targetRole: 'Mentor' | 'Member' | null
  /** A reported message, in the version that the user has seen; null for other reports. */
  readonly messageId: string | null
  readonly observedRevision: number | null
  readonly observedSentAtUtc: Date | null
  readonly messageType?: ReportedMessageType
  readonly messageContent?: string
  /** The user agrees that the operators see the message. */
  readonly evidenceConsent?: true
  /** The id of the decrypted copy of the message's file that was uploaded for the operators. */
  readonly evidenceFileId?: string
}

export type HelpKind = 'support' | 'reports'

export interface HelpHistoryItem {
  readonly type: string
  readonly subject: string | null
  readonly status: string
  readonly createdAt: Date
}

export interface HelpHistory {
  /** Newest first. */
  readonly items: readonly HelpHistoryItem[]
  readonly hasMore: boolean
}

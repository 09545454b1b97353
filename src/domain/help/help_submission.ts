/** What users can ask the operators for. */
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
  /** Of a sports profile. */
  readonly categoryId: string | null
  readonly targetRole: 'Mentor' | 'Member' | null
  /** The message as its reader has seen it. */
  readonly messageId: string | null
  readonly observedRevision: number | null
  readonly observedSentAtUtc: Date | null
  readonly messageType?: ReportedMessageType
  readonly messageContent?: string
  /** The reader agrees that the operators see the message. */
  readonly evidenceConsent?: true
  /** The file of the message, once the operators have it. */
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

/*
 * Takes requests for support and reports about others, and lets users page through what they have
 * sent. Both kinds share one way of storing and one way of listing, and differ in the fields that
 * they accept and in the evidence that a report about a message needs. Submissions are kept per
 * user in the order of arrival and are turned round for reading.
 */
import { digits, fields, nullable, oneOf, optional, text, textOf, uuid, whole } from '../frame/fields.ts'
import { once } from '../frame/once.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../frame/service.ts'
import type { Evidence } from './report_evidence.ts'

interface Submission {
  type: string
  subject: string | null
  status: 'Pending' | 'Reviewed' | 'Closed'
  createdAtUtc: string
}

const supportFields = fields({
  type: oneOf('Suggestion', 'Feedback', 'Problem', 'Complaint'),
  subject: textOf(1, 160),
  description: textOf(1, 4000),
  submissionKey: uuid,
  appVersion: text,
  clientPlatform: text,
})

const reportFields = fields({
  description: textOf(0, 2000),
  reason: text,
  type: oneOf('PersonalProfile', 'SportsProfile', 'Message'),
  targetUserId: text,
  categoryId: nullable(text),
  targetRole: nullable(oneOf('Mentor', 'Member')),
  messageId: nullable(text),
  observedRevision: nullable(whole),
  observedSentAtUtc: nullable(text),
  messageType: optional(oneOf('Text', 'Voice', 'Image', 'Video')),
  messageContent: optional(text),
  evidenceConsent: optional(oneOf(true)),
  evidenceFileId: optional(text),
  submissionKey: uuid,
})

const pageSize = 20

/** What users write to the operators: requests for support, and reports about others. */
export const help: Service = {
  path: '/platform/api/v1',
  start(http, { state, signedIn, now }) {
    const evidence = state.table<Evidence>('report_evidence')
    const submissions = {
      support: state.table<Submission[]>('support_requests'),
      reports: state.table<Submission[]>('reports'),
    }

    // Registers the same listing for both kinds, so the keys of submissions are also the last part
    // of the paths.
    for (const [kind, table] of Object.entries(submissions)) {
      http.get(`/Help/${kind}`, signedIn, (c) => {
        const { page } = readQuery(c, fields({ page: digits }))
        const newestFirst = table.get(c.var.session.userId)?.toReversed() ?? []
        // Pages count from 1. With 45 submissions, page 2 covers positions 20 to 39 and has more,
        // as 45 > 40; page 3 holds the last five.
        return c.json({
          items: newestFirst.slice((page - 1) * pageSize, page * pageSize),
          hasMore: newestFirst.length > page * pageSize,
        })
      })
    }

    // The append runs inside the callback of once, which receives the user, the submissionKey and
    // the request itself.
    const submit = (kind: keyof typeof submissions, userId: string, request: SubmissionRequest) =>
      once({ state, userId, key: request.submissionKey, request }, () => {
        const submission: Submission = {
          type: request.type,
          subject: request.subject ?? null,
          status: 'Pending',
          createdAtUtc: new Date(now()).toISOString(),
        }
        // Builds a new array with the submission at the end; the listing relies on this order.
        submissions[kind].set(userId, [...(submissions[kind].get(userId) ?? []), submission])
      })

    http.post('/Help/support', signedIn, (c) => {
      submit('support', c.var.session.userId, readBody(c, supportFields))
      return c.body(null, 204)
    })

    http.post('/Help/reports', signedIn, (c) => {
      const report = readBody(c, reportFields)
      const { type, messageType, messageContent, evidenceFileId = '' } = report
      // Text messages are proved by content that is more than white space. Any other message type,
      // or none, needs an evidence file whose upload is complete.
      const hasEvidence =
        messageType === 'Text' ? Boolean(messageContent?.trim()) : evidence.get(evidenceFileId)?.isComplete
      // Reports about profiles pass without evidence. One about a message needs both consent and
      // evidence, and is refused before anything is stored.
      if (type === 'Message' && !(report.evidenceConsent && hasEvidence)) throw new Refusal('help.evidence')
      submit('reports', c.var.session.userId, report)
      return c.body(null, 204)
    })
  },
}

/**
 * What submit needs from either kind. The subject is optional because reports have none, and is
 * then stored as null.
 */
interface SubmissionRequest {
  type: string
  subject?: string
  submissionKey: string
}

import type { RequestAnswer, RequestSettlement } from '@/application/sports_profile/settle_request_use_cases'
import type { Result } from '@/core/errors/result'
import type { RequestAcceptanceStatus } from '@/domain/sports_profile/relationship_request'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'

/** The result of an action on a relationship: a notice, or the reason why a request cannot be accepted. */
export type RelationshipReport =
  Notice | { readonly type: 'blocked'; readonly status: RequestAcceptanceStatus }

export function reportOf(answer: RequestAnswer, settled: Result<RequestSettlement>): RelationshipReport {
  if (!settled.ok) return errorNotice(settled.failure)
  if (settled.value.outcome === 'blocked') return { type: 'blocked', status: settled.value.status }
  return successNotice(
    settled.value.outcome === 'done' ? `label.request_${answer}` : 'sports.relationship.request_changed',
  )
}

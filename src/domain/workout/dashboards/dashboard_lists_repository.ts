import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { MemberDailySession, MentorDashboardActivity } from './dashboard_statistics'

/** Sessions of today or tomorrow, or programs that end soon. */
export type ActivityKind = 'today' | 'tomorrow' | 'expiring'

/** The lists behind the numbers of a dashboard. `day` is the user's local day. */
export abstract class DashboardListsRepository {
  abstract listDailySessions(
    of: { categoryId: string; day: Date; cancelToken?: CancellationToken },
    cursor: string | null,
  ): Promise<Result<Page<MemberDailySession>>>
  abstract listActivity(
    of: { categoryId: string; day: Date; kind: ActivityKind },
    cursor: string | null,
  ): Promise<Result<Page<MentorDashboardActivity> & { total: number }>>
}

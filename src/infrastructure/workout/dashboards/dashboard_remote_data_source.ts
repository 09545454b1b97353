import { localDay } from '@/core/json/calendar_day'
import { enveloped } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { ActivityKind } from '@/domain/workout/dashboards/dashboard_lists_repository'
import type {
  DashboardStatistics,
  MemberDailySession,
  MentorDashboardActivity,
} from '@/domain/workout/dashboards/dashboard_statistics'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { readActivityPage, readDailySessionPage, readDashboardStatistics } from './dashboard_dto'

interface DashboardOf {
  readonly categoryId: string
  /** Any time of the user's local day. */
  readonly day: Date
  readonly cancelToken?: CancellationToken
}

export class DashboardRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** The service refuses this for some seconds after a membership was bought. */
  async getStatistics(
    role: WorkspaceRoleType,
    { categoryId, day, cancelToken }: DashboardOf,
  ): Promise<DashboardStatistics> {
    const parts = role === 'member' ? { includeNextSession: false, includeTodaySession: true } : {}
    const response = await this.http.get(fitnessService`Workouts/${`${role}-dashboard`}/summary`, {
      query: { categoryId, referenceDate: localDay(day), ...parts },
      cancelToken,
    })
    return response.read(enveloped(readDashboardStatistics(role), 'data'))
  }

  async listDailySessions(
    { categoryId, day, cancelToken }: DashboardOf,
    cursor: string | null,
  ): Promise<Page<MemberDailySession>> {
    const response = await this.http.get(fitnessService`Workouts/member-dashboard/sessions`, {
      query: { categoryId, referenceDate: localDay(day), cursor },
      cancelToken,
    })
    return response.read(enveloped(readDailySessionPage, 'data'))
  }

  async listActivity(
    { categoryId, day, kind }: DashboardOf & { kind: ActivityKind },
    cursor: string | null,
  ): Promise<Page<MentorDashboardActivity> & { total: number }> {
    const response = await this.http.get(fitnessService`Workouts/mentor-dashboard/activity`, {
      query: { categoryId, referenceDate: localDay(day), kind, cursor, pageSize: 20 },
    })
    return response.read(enveloped(readActivityPage, 'data'))
  }
}

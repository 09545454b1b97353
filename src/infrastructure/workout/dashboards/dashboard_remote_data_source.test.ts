import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { DashboardRemoteDataSource } from './dashboard_remote_data_source'

const { http, check } = fakeService()
const dashboards = new DashboardRemoteDataSource(http)
const lateEvening = { categoryId: 'c1', day: new Date(2024, 2, 5, 23, 30) }
const counts = {
  activeAssignmentCount: 1,
  completedSessionCount: 2,
  executionCount: 3,
  todaySessionCount: 1,
  todayCompletedCount: 0,
  pendingOrderCount: 0,
}
const session = { assignmentId: 'a1', programName: 'Strength', sessionId: 's1', sessionName: 'Legs' }
const summary = {
  call: () => dashboards.getStatistics('member', lateEvening),
  request:
    'GET /fitness/api/v1/Workouts/member-dashboard/summary?categoryId=c1&referenceDate=2024-03-05&includeNextSession=false&includeTodaySession=true',
}

it.each<ClientCase>([
  {
    ...summary,
    answer: {
      data: {
        ...counts,
        todaySession: { ...session, date: '2024-03-05', statusRank: 4, assignmentStatus: 'ACTIVE' },
      },
    },
    result: {
      role: 'member',
      ...counts,
      todaySession: {
        ...session,
        date: new Date(2024, 2, 5),
        status: 'Completed',
        assignmentStatus: 'active',
      },
    },
  },
  { ...summary, answer: { ...counts, executionCount: 3.5 }, error: 'dashboard statistic: executionCount' },
  { ...summary, answer: { data: [] }, error: 'activeAssignmentCount' },
])('$request $error', check)

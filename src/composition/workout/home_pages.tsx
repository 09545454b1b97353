import type { ReactNode } from 'react'
import { DashboardRepository } from '@/domain/workout/dashboards/dashboard_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'
import { DashboardCubit } from '@/presentation/features/workout/dashboard/dashboard_cubit'
import { MemberDashboard } from '@/presentation/features/workout/dashboard/member_dashboard'
import { MentorDashboard } from '@/presentation/features/workout/dashboard/mentor_dashboard'
import { SportsHome } from '@/presentation/features/workout/dashboard/sports_home'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

interface HomeOf {
  accountId: string
  workspace: UserWorkspace
  isActive: boolean
}

export function buildHome(get: Lookup, { accountId, workspace, isActive }: HomeOf) {
  const { categoryId, role } = workspace
  const of = { accountId, workspace }
  const navigator = get(AppNavigator)
  const training = get(TrainingRouteBuilder)
  const coaching = get(CoachingRouteBuilder)
  const open = (build: () => ReactNode) => void navigator.push(build)
  return (
    <SportsHome
      createCubit={() => new DashboardCubit({ accountId, categoryId, role }, get(DashboardRepository))}
      isActive={isActive}
    >
      {(statistics, isOfToday) =>
        statistics.role === 'member' ? (
          <MemberDashboard
            statistics={statistics}
            isOfToday={isOfToday}
            workspace={workspace}
            onOpenPlans={() => open(() => training.buildAssignments(of))}
            onOpenToday={() => open(() => training.buildDailySessions(of))}
            onOpenSession={({ assignmentId, sessionId, programName: name }) =>
              open(() => training.buildAssignment({ ...of, assignmentId, sessionId, name }))
            }
          />
        ) : (
          <MentorDashboard
            statistics={statistics}
            isOfToday={isOfToday}
            workspace={workspace}
            onCreateProgram={() => open(() => coaching.buildEditor({ ...of, programId: null }))}
            onOpenPrograms={() => open(() => coaching.buildPrograms({ ...of, isAssignable: true }))}
            onOpenAthletes={() => open(() => coaching.buildAthletes(of))}
            onOpenAssignments={() => open(() => coaching.buildAssignments({ ...of, status: 'active' }))}
            onOpenActivity={(kind) => open(() => training.buildActivity({ ...of, kind }))}
            onOpenOrders={(orderStatus) =>
              open(() =>
                get(PaymentsRouteBuilder).buildPurchases({ accountId, categoryId, role, orderStatus }),
              )
            }
          />
        )
      }
    </SportsHome>
  )
}

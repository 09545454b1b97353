import { forAccount } from '@/core/context/account_context'
import {
  type ActivityKind,
  DashboardListsRepository,
} from '@/domain/workout/dashboards/dashboard_lists_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import {
  DailySessionsPage,
  keyOfDailySession,
} from '@/presentation/features/workout/daily/daily_sessions_page'
import { ActivityPage, keyOfActivity } from '@/presentation/features/workout/dashboard/activity_page'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

const listsOf = (get: Lookup, accountId: string) => forAccount(accountId, get(DashboardListsRepository))

const openAssignment =
  (get: Lookup, of: InWorkspace) =>
  (session: { assignmentId: string; sessionId: string | null; programName: string }) => {
    const { assignmentId, sessionId, programName: name } = session
    void get(AppNavigator).push(() =>
      get(TrainingRouteBuilder).buildAssignment({
        ...of,
        assignmentId,
        sessionId: sessionId ?? undefined,
        name,
      }),
    )
  }

export function buildDailySessions(get: Lookup, of: InWorkspace) {
  const { categoryId } = of.workspace
  const lists = listsOf(get, of.accountId)
  return (
    <DailySessionsPage
      createList={(day) =>
        new PagedCubit({
          query: null,
          keyOf: keyOfDailySession,
          fetch: (_, cursor) => lists.listDailySessions({ categoryId, day }, cursor),
        })
      }
      onOpen={openAssignment(get, of)}
      onOpenPlans={() => void get(AppNavigator).push(() => get(TrainingRouteBuilder).buildAssignments(of))}
    />
  )
}

export function buildActivity(get: Lookup, { kind, ...of }: InWorkspace & { kind: ActivityKind }) {
  const { categoryId } = of.workspace
  const lists = listsOf(get, of.accountId)
  return (
    <ActivityPage
      categoryId={categoryId}
      kind={kind}
      createList={(day) =>
        new PagedCubit({
          query: null,
          keyOf: keyOfActivity,
          fetch: (_, cursor) => lists.listActivity({ categoryId, day, kind }, cursor),
        })
      }
      onOpen={({ assignmentId, sessionId }) =>
        void get(AppNavigator).push(() =>
          get(CoachingRouteBuilder).buildAssignment({
            ...of,
            assignmentId,
            sessionId: sessionId ?? undefined,
          }),
        )
      }
      onRenew={({ athleteId }) =>
        void get(AppNavigator).push(() => get(CoachingRouteBuilder).buildNewAssignment({ ...of, athleteId }))
      }
    />
  )
}

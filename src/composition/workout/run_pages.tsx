import { SecureTimeService } from '@/application/device/secure_time_service'
import { DemoRuns } from '@/application/workout/runs/demo_runs'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { forAccount } from '@/core/context/account_context'
import type { WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import { compareRuns, type WorkoutRun } from '@/domain/workout/runs/workout_run'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { isActiveAs, type UserWorkspace } from '@/domain/workspace/user_workspace'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { AssignmentCubit } from '@/presentation/features/workout/assignments/assignment_cubit'
import { AssignmentPage } from '@/presentation/features/workout/assignments/assignment_page'
import { AssignmentsCubit } from '@/presentation/features/workout/assignments/assignments_cubit'
import { AssignmentsPage } from '@/presentation/features/workout/assignments/assignments_page'
import { SessionsSection } from '@/presentation/features/workout/assignments/sessions_section'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import {
  type AssignmentRoute,
  type RunRoute,
  TrainingRouteBuilder,
} from '@/presentation/features/workout/routing/training_route_builder'
import { SessionDemoPage } from '@/presentation/features/workout/runs/session_demo_page'
import { WorkoutRunCubit } from '@/presentation/features/workout/runs/workout_run_cubit'
import { WorkoutRunPage } from '@/presentation/features/workout/runs/workout_run_page'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

export function buildAssignments(get: Lookup, { accountId, workspace }: InWorkspace) {
  const { categoryId } = workspace
  const assignments = forAccount(accountId, get(WorkoutAssignmentRepository))
  const isActiveMember = () =>
    get(AccountWorkspaces)
      .current(accountId)
      .workspaces.some((one) => one.categoryId === categoryId && isActiveAs('member', one))
  return (
    <AssignmentsPage
      workspace={workspace}
      createList={() => new AssignmentsCubit({ accountId, categoryId, assignments, isActiveMember })}
      onOpen={({ id: assignmentId, name }) =>
        void get(AppNavigator).push(() =>
          get(TrainingRouteBuilder).buildAssignment({ accountId, workspace, assignmentId, name }),
        )
      }
    />
  )
}

export function buildAssignment(get: Lookup, route: AssignmentRoute) {
  const { accountId, workspace, assignmentId, name = '', sessionId } = route
  const { categoryId } = workspace
  const navigator = get(AppNavigator)
  return (
    <AssignmentPage
      accountId={accountId}
      name={name}
      sessionId={sessionId}
      createCubit={createAssignmentCubit(get, route)}
      {...historyOf(get, route)}
      onOpenCoach={(userId) =>
        void navigator.push(() =>
          get(SportsProfileRouteBuilder).buildProfile({ accountId, userId, categoryId, role: 'mentor' }),
        )
      }
      onOpenOrders={() =>
        void navigator.push(() =>
          get(TrainingRouteBuilder).buildOrders({ accountId, categoryId, assignmentId, role: 'member' }),
        )
      }
      onManage={() =>
        void navigator.push(() =>
          get(CoachingRouteBuilder).buildAssignment({ accountId, workspace, assignmentId }),
        )
      }
    />
  )
}

/** Returns the list of workouts that were done for an assignment, and the function that opens one of them. */
export function historyOf(
  get: Lookup,
  { accountId, assignmentId }: Pick<AssignmentRoute, 'accountId' | 'assignmentId'>,
) {
  const runs = forAccount(accountId, get(WorkoutRunRepository))
  return {
    createHistory: () =>
      new PagedCubit({
        query: null,
        keyOf: ({ id }: WorkoutRun) => id,
        fetch: (_, cursor) => runs.list(assignmentId, cursor),
        compare: compareRuns,
      }),
    onOpenRun: (
      { id: runId, assignedWorkoutSessionId }: WorkoutRun,
      { sessions }: WorkoutAssignmentDetails,
    ) => {
      const session = sessions.find(({ id }) => id === assignedWorkoutSessionId)
      void get(AppNavigator).push(() =>
        get(TrainingRouteBuilder).buildRun({ accountId, runId, session, isReadOnly: true }),
      )
    },
  }
}

export function buildAssignedSessions(get: Lookup, route: AssignmentRoute) {
  return (
    <SessionsSection
      accountId={route.accountId}
      sessionId={route.sessionId}
      createCubit={createAssignmentCubit(get, route)}
    />
  )
}

export function buildRun(get: Lookup, { accountId, runId, session, ...page }: RunRoute) {
  const runs = forAccount(accountId, get(WorkoutRunRepository))
  const createCubit = () => new WorkoutRunCubit({ runId, session, runs, time: get(SecureTimeService) })
  return <WorkoutRunPage accountId={accountId} createCubit={createCubit} {...page} />
}

export function buildDemo(get: Lookup, session: WorkoutProgramSession) {
  const createCubit = () =>
    new WorkoutRunCubit({ runId: 'demo', runs: new DemoRuns(session), time: get(SecureTimeService) })
  return <SessionDemoPage name={session.name} createCubit={createCubit} />
}

const createAssignmentCubit =
  (get: Lookup, { accountId, assignmentId }: AssignmentRoute) =>
  () =>
    new AssignmentCubit({
      assignmentId,
      assignments: forAccount(accountId, get(WorkoutAssignmentRepository)),
      orders: forAccount(accountId, get(WorkoutOrderRepository)),
      runs: forAccount(accountId, get(WorkoutRunRepository)),
    })

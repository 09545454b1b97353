import { forAccount } from '@/core/context/account_context'
import type {
  WorkoutAssignment,
  WorkoutAssignmentStatus,
} from '@/domain/workout/assignments/workout_assignment'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { type WorkoutAthlete, WorkoutAthleteRepository } from '@/domain/workout/athletes/workout_athlete'
import { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { AssignmentFormPage } from '@/presentation/features/workout/assigning/assignment_form_page'
import { NewAssignmentPage } from '@/presentation/features/workout/assigning/new_assignment_page'
import { SessionHistoryPage } from '@/presentation/features/workout/assignments/session_history_page'
import { AthletePage } from '@/presentation/features/workout/athletes/athlete_page'
import { AthletesPage } from '@/presentation/features/workout/athletes/athletes_page'
import { CoachedAssignmentCubit } from '@/presentation/features/workout/coaching/coached_assignment_cubit'
import { CoachedAssignmentPage } from '@/presentation/features/workout/coaching/coached_assignment_page'
import { CoachedAssignmentsCubit } from '@/presentation/features/workout/coaching/coached_assignments_cubit'
import { CoachedAssignmentsPage } from '@/presentation/features/workout/coaching/coached_assignments_page'
import { KeptDraftsCubit } from '@/presentation/features/workout/programs/kept_drafts_cubit'
import type {
  ProgramLibrary,
  ProgramQuestion,
} from '@/presentation/features/workout/programs/program_library'
import { ProgramsPage } from '@/presentation/features/workout/programs/programs_page'
import { RecipientsPage } from '@/presentation/features/workout/programs/recipients_page'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { createNewAssignment } from './new_assignment'
import { pickAthlete } from './pick_athlete'
import { historyOf } from './run_pages'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

/** Returns functions that open other pages. Several of the pages below use them. */
function pagesOf(get: Lookup, of: InWorkspace) {
  const { accountId, workspace } = of
  const { categoryId } = workspace
  const navigator = get(AppNavigator)
  const routes = get(CoachingRouteBuilder)
  return {
    openProfile: (userId: string) =>
      navigator.push(() =>
        get(SportsProfileRouteBuilder).buildProfile({ accountId, userId, categoryId, role: 'member' }),
      ),
    openOrders: (about: { athleteId?: string; assignmentId?: string } = {}) =>
      navigator.push(() =>
        get(TrainingRouteBuilder).buildOrders({ accountId, categoryId, role: 'mentor', ...about }),
      ),
    openAssignment: ({ id: assignmentId }: Pick<WorkoutAssignment, 'id'>) =>
      navigator.push(() => routes.buildAssignment({ ...of, assignmentId })),
    assign: (what: { athleteId?: string; programId?: string }) =>
      navigator.push(() => routes.buildNewAssignment({ ...of, ...what })),
    pickAthlete: () => pickAthlete(get, { accountId, categoryId }),
  }
}

const libraryOf = (
  get: Lookup,
  { accountId, workspace: { categoryId } }: InWorkspace,
  isAssignable: boolean,
) => {
  const programs = forAccount(accountId, get(WorkoutProgramRepository))
  const query: ProgramQuestion = { name: '', isArchived: false }
  const createLibrary = (): ProgramLibrary =>
    new PagedCubit({
      query,
      keyOf: ({ id }) => id,
      fetch: ({ name: query, isArchived }, cursor) =>
        programs.list({ categoryId, query, isArchived, isAssignable }, cursor),
    })
  return { programs, createLibrary }
}

export function buildPrograms(get: Lookup, of: InWorkspace & { isAssignable?: boolean }) {
  const { accountId, workspace, isAssignable = false } = of
  const { categoryId } = workspace
  const navigator = get(AppNavigator)
  const { programs, createLibrary } = libraryOf(get, of, isAssignable)
  const { assign, openProfile } = pagesOf(get, of)
  const edit = (programId: string | null, inWorkspace = workspace) =>
    navigator.push(() =>
      get(CoachingRouteBuilder).buildEditor({ accountId, workspace: inWorkspace, programId }),
    )
  return (
    <ProgramsPage
      accountId={accountId}
      categoryId={categoryId}
      isAssignable={isAssignable}
      createLibrary={createLibrary}
      createDrafts={() => new KeptDraftsCubit(forAccount(accountId, get(ProgramDraftRepository)), categoryId)}
      onCreate={() => edit(null)}
      onOpenDraft={({ programId, categoryId }) => void edit(programId, { ...workspace, categoryId })}
      work={{
        navigator,
        programs,
        edit: (programId) => edit(programId),
        assign: ({ id: programId }) => assign({ programId }),
        assignToSelf: ({ id: programId }) => assign({ programId, athleteId: accountId }),
        showRecipients: ({ id, name }) =>
          navigator.push(() => (
            <RecipientsPage
              categoryId={categoryId}
              programName={name}
              createList={() =>
                new PagedCubit({
                  query: null,
                  keyOf: ({ assignmentId }) => assignmentId,
                  fetch: (_, page: number | null) => programs.listRecipients({ id, categoryId }, page ?? 1),
                })
              }
              onOpen={({ athleteId }) => openProfile(athleteId)}
            />
          )),
      }}
    />
  )
}

export function buildAthletes(get: Lookup, of: InWorkspace) {
  const { accountId, workspace } = of
  const { categoryId } = workspace
  const athletes = forAccount(accountId, get(WorkoutAthleteRepository))
  const { assign } = pagesOf(get, of)
  return (
    <AthletesPage
      categoryId={categoryId}
      createList={() =>
        new PagedCubit({
          query: '',
          keyOf: ({ athleteId }) => athleteId,
          fetch: (name: string, cursor) => athletes.list(categoryId, name, cursor),
        })
      }
      onOpen={(athlete) =>
        void get(AppNavigator).push(() => get(CoachingRouteBuilder).buildAthlete({ ...of, athlete }))
      }
      onAssign={({ athleteId }) => void assign({ athleteId })}
    />
  )
}

type AssignmentsRoute = InWorkspace & { athleteId?: string; status?: WorkoutAssignmentStatus }

const createAssignments =
  (get: Lookup, { accountId, workspace: { categoryId }, athleteId, status }: AssignmentsRoute) =>
  () =>
    new CoachedAssignmentsCubit({
      accountId,
      categoryId,
      athleteId,
      status,
      assignments: forAccount(accountId, get(WorkoutAssignmentRepository)),
    })

export function buildAthlete(get: Lookup, { athlete, ...of }: InWorkspace & { athlete: WorkoutAthlete }) {
  const { athleteId } = athlete
  const { openAssignment, assign, openProfile, openOrders } = pagesOf(get, of)
  return (
    <AthletePage
      categoryId={of.workspace.categoryId}
      athlete={athlete}
      createList={createAssignments(get, { ...of, athleteId })}
      onOpen={openAssignment}
      onAssign={() => assign({ athleteId })}
      onOpenProfile={() => openProfile(athleteId)}
      onOpenOrders={() => openOrders({ athleteId })}
    />
  )
}

export function buildAssignments(get: Lookup, of: AssignmentsRoute) {
  const { openAssignment, pickAthlete } = pagesOf(get, of)
  return (
    <CoachedAssignmentsPage
      categoryId={of.workspace.categoryId}
      createList={createAssignments(get, of)}
      pickAthlete={pickAthlete}
      onOpen={openAssignment}
    />
  )
}

export function buildAssignment(get: Lookup, of: InWorkspace & { assignmentId: string; sessionId?: string }) {
  const { accountId, workspace, assignmentId } = of
  const { openProfile, openOrders } = pagesOf(get, of)
  const { createHistory, onOpenRun } = historyOf(get, of)
  return (
    <CoachedAssignmentPage
      categoryId={workspace.categoryId}
      createCubit={() =>
        new CoachedAssignmentCubit({
          assignmentId,
          assignments: forAccount(accountId, get(WorkoutAssignmentRepository)),
        })
      }
      buildSessions={() => get(TrainingRouteBuilder).buildAssignedSessions(of)}
      onOpenAthlete={openProfile}
      onOpenOrders={({ athleteId }) => openOrders({ athleteId, assignmentId })}
      onOpenHistory={(assignment) =>
        void get(AppNavigator).push(() => (
          <SessionHistoryPage createList={createHistory} onOpen={(run) => onOpenRun(run, assignment)} />
        ))
      }
    />
  )
}

export function buildNewAssignment(
  get: Lookup,
  of: InWorkspace & { athleteId?: string; programId?: string },
) {
  const { accountId, workspace, athleteId } = of
  const { categoryId } = workspace
  const { programs, createLibrary } = libraryOf(get, of, true)
  const { openAssignment, openOrders, pickAthlete } = pagesOf(get, of)
  const isForSelf = athleteId === accountId
  const buildForm = (programId: string) => (
    <AssignmentFormPage
      categoryId={categoryId}
      isForSelf={isForSelf}
      createCubit={() => createNewAssignment(get, { ...of, programId })}
      pickAthlete={athleteId ? undefined : pickAthlete}
      showAssigned={(assignmentId) =>
        isForSelf
          ? get(AppNavigator).push(() => get(TrainingRouteBuilder).buildAssignment({ ...of, assignmentId }))
          : openAssignment({ id: assignmentId })
      }
      onOpenOrders={() => openOrders()}
      openDraft={() =>
        get(AppNavigator).push(() =>
          get(CoachingRouteBuilder).buildEditor({ accountId, workspace, programId }),
        )
      }
    />
  )
  if (of.programId) return buildForm(of.programId)
  return <NewAssignmentPage createLibrary={createLibrary} programs={programs} buildForm={buildForm} />
}

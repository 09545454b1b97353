import { Typography } from '@mui/material'
import { type ReactNode, useCallback, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { ProgramPreviewPage } from '../shared/program_preview_page'
import type { AssignmentCubit } from './assignment_cubit'
import { warningKey } from './confirm_start_dialog'
import { SessionTile } from './session_tile'
import { useSessionOpening } from './use_session_opening'

/** Notices above the sessions: why the athlete trains without supervision, and which sessions cannot be read. */
export function SessionNotices({ assignment }: { assignment: WorkoutAssignmentDetails }) {
  const translate = useTranslate()
  return (
    <>
      <PersonalNotice assignment={assignment} />
      {assignment.unreadableSessions.map((name) => (
        <Typography key={name} color="error">
          {translate.get('workout.assignment.session_unreadable', { name })}
        </Typography>
      ))}
    </>
  )
}

/** Says why an athlete trains without a coach's supervision, if they do. */
function PersonalNotice({ assignment }: { assignment: WorkoutAssignmentDetails }) {
  const translate = useTranslate()
  const { isSelfAssigned, supervisionStatus, supervisionEndReason } = assignment
  const isPersonal = isSelfAssigned || supervisionStatus === 'Personal'
  const notice = isPersonal ? warningKey(`personal_${supervisionEndReason}`) : null
  return notice && <Typography variant="bodyMedium">{translate.get(notice)}</Typography>
}

/**
 * For the element around the sessions. While one session is being prepared, the start buttons of the others take no
 * taps, and fade if it takes a moment. This is done by CSS, because rendering hundreds of sessions again would be slow.
 */
export const sessionsStyle = {
  '&[aria-busy="true"] [data-start]:not(:disabled)': {
    pointerEvents: 'none',
    opacity: 0.38,
    transition: 'opacity 0s 0.3s',
  },
} as const

/** All sessions with their tiles, including begun ones that the assignment lacks. `first`: the one to show on top. */
export function useSessionTiles(
  cubit: AssignmentCubit,
  { accountId, first }: { accountId: string; first?: string },
): { sessions: readonly WorkoutProgramSession[]; build: (session: WorkoutProgramSession) => ReactNode } {
  const navigator = useNavigator()
  const { assignment, begun, runs, opening } = useCubitState(cubit)
  const onOpen = useSessionOpening(cubit, accountId)
  const onShow = useCallback(
    (session: WorkoutProgramSession) => {
      if (!assignment) return
      const program = { ...assignment, description: '', sessions: [session] }
      void navigator.push(() => <ProgramPreviewPage program={program} />)
    },
    [navigator, assignment],
  )
  const runOf = useMemo(() => runsBySession(runs), [runs])
  const sessions = useMemo(() => {
    const all = [...begun, ...(assignment?.sessions ?? [])]
    return [...all.filter(({ id }) => id === first), ...all.filter(({ id }) => id !== first)]
  }, [assignment, begun, first])
  return {
    sessions,
    build: (session) => (
      <SessionTile
        key={session.id}
        session={session}
        run={runOf.get(session.id)}
        isHighlighted={session.id === first}
        isOpening={session.id === opening}
        // A run that has begun can be finished, even if the user may not start new ones.
        onOpen={assignment?.canExecute || runOf.get(session.id)?.status === 'inProgress' ? onOpen : undefined}
        onShow={assignment ? onShow : undefined}
      />
    ),
  }
}

/** The unfinished run of each session or, if there is none, the newest run. */
function runsBySession(runs: readonly WorkoutRun[]): ReadonlyMap<string, WorkoutRun> {
  const found = new Map<string, WorkoutRun>()
  for (const run of runs) {
    const { assignedWorkoutSessionId: id } = run
    const isOpen = run.status === 'planned' || run.status === 'inProgress'
    if (isOpen || !found.has(id)) found.set(id, run)
  }
  return found
}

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

/** What stands above the sessions. */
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

/** Tells an athlete who trains without a coach's supervision why that is so. */
function PersonalNotice({ assignment }: { assignment: WorkoutAssignmentDetails }) {
  const translate = useTranslate()
  const { isSelfAssigned, supervisionStatus, supervisionEndReason } = assignment
  const isPersonal = isSelfAssigned || supervisionStatus === 'Personal'
  const notice = isPersonal ? warningKey(`personal_${supervisionEndReason}`) : null
  return notice && <Typography variant="bodyMedium">{translate.get(notice)}</Typography>
}

/**
 * Around the sessions: while one is being prepared no other can be, and if that takes a moment it shows. There can be
 * hundreds, so the page's style tells it, not each of them.
 */
export const sessionsStyle = {
  '&[aria-busy="true"] [data-start]:not(:disabled)': {
    pointerEvents: 'none',
    opacity: 0.38,
    transition: 'opacity 0s 0.3s',
  },
} as const

/** The sessions of the assignment, and what was begun of it; `first` is the one that the user comes for. */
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
        // Whoever has begun may finish.
        onOpen={assignment?.canExecute || runOf.get(session.id)?.status === 'inProgress' ? onOpen : undefined}
        onShow={assignment ? onShow : undefined}
      />
    ),
  }
}

/** Of each session the unfinished run, or else the newest. */
function runsBySession(runs: readonly WorkoutRun[]): ReadonlyMap<string, WorkoutRun> {
  const found = new Map<string, WorkoutRun>()
  for (const run of runs) {
    const { assignedWorkoutSessionId: id } = run
    const isOpen = run.status === 'planned' || run.status === 'inProgress'
    if (isOpen || !found.has(id)) found.set(id, run)
  }
  return found
}

import { Button, Stack } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { SessionNotices, sessionsStyle, useSessionTiles } from './assigned_sessions'
import type { AssignmentCubit } from './assignment_cubit'

interface SessionsSectionProps {
  accountId: string
  /** A session to highlight and show first. */
  sessionId?: string
  createCubit: () => AssignmentCubit
}

/** The sessions of an assignment, as a part of a page that scrolls. */
export function SessionsSection({ accountId, sessionId, createCubit }: SessionsSectionProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { assignment, failure, opening } = useCubitState(cubit)
  const { sessions, build } = useSessionTiles(cubit, { accountId, first: sessionId })
  useNotices(cubit)
  useLoadInFront(cubit.load)
  if (!assignment && !failure) return <WorkoutSectionSkeleton cards={2} />
  return (
    <Stack spacing="12px" aria-busy={opening !== null} sx={sessionsStyle}>
      {assignment ? (
        <SessionNotices assignment={assignment} />
      ) : (
        <Button onClick={cubit.load}>{translate.get('workout.assignment.load_failed')}</Button>
      )}
      {sessions.map(build)}
    </Stack>
  )
}

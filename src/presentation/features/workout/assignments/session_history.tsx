import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import { memo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WorkoutRun, WorkoutSessionStatus } from '@/domain/workout/runs/workout_run'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { PersonRow } from '../shared/person_row'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'

export interface SessionHistoryProps {
  createList: () => PagedCubit<WorkoutRun>
  onOpen: (run: WorkoutRun) => void
}

/** The runs of an assigned program, newest first. Fills the page. */
export function SessionHistory({ createList, onOpen }: SessionHistoryProps) {
  const translate = useTranslate()
  const list = useOwned(createList)
  useLoadInFront(list.load)
  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      skeleton={<WorkoutSectionSkeleton cards={4} />}
      empty={
        <AppFeedback icon={HistoryRounded} title={translate.get('workout.assignment.no_session_history')} />
      }
    >
      {(run) => <RunCard run={run} onOpen={onOpen} />}
    </PagedList>
  )
}

const statusLabels: Readonly<Record<WorkoutSessionStatus, TextKey>> = {
  planned: 'workout.session_status.planned',
  inProgress: 'workout.session_status.inprogress',
  completed: 'workout.session_status.completed',
  incomplete: 'workout.session_status.incomplete',
  skipped: 'workout.session_status.skipped',
  unknown: 'label.status_unknown',
}

const RunCard = memo(function RunCard({
  run,
  onOpen,
}: {
  run: WorkoutRun
  onOpen: (run: WorkoutRun) => void
}) {
  const translate = useTranslate()
  const { startedAtUtc, scheduledDate, suggestedDate, completedStages: done, totalStages: total } = run
  const date = startedAtUtc ?? scheduledDate
  const write = (day: Date) => toCalendarDate(day, translate.language)
  const facts = [
    translate.get(statusLabels[run.status]),
    run.isExtra && translate.get('workout.execution.extra'),
    run.syncStatus !== 'synced' && translate.get(`workout.sync.${run.syncStatus}`),
    total > 0 &&
      `${translate.get('workout.report.stages', { done, total })} · ${translate.get('label.percent', {
        n: Math.floor((100 * done) / total),
      })}`,
    suggestedDate && `${translate.get('workout.execution.suggested_date')}: ${write(suggestedDate)}`,
  ].filter((fact) => typeof fact === 'string')
  return (
    <Box sx={({ roles }) => ({ borderRadius: '20px', backgroundColor: roles.surfaceContainerLow })}>
      <ButtonBase onClick={() => onOpen(run)} sx={rowStyle}>
        <HistoryRounded color="primary" />
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
          <Typography variant="titleMedium" component="h3">
            {date ? write(date) : '—'}
          </Typography>
          {facts.map((fact) => (
            <Typography key={fact} variant="bodyMedium">
              {fact}
            </Typography>
          ))}
        </Box>
        <ChevronRightRounded sx={mirroredIcon} />
      </ButtonBase>
      {run.recordedByUserId && (
        <Box sx={{ padding: '0 8px 8px' }}>
          <PersonRow userId={run.recordedByUserId} subtitle={translate.get('workout.report.recorded_by')} />
        </Box>
      )}
    </Box>
  )
})

const rowStyle = {
  display: 'flex',
  alignItems: 'start',
  gap: '12px',
  width: '100%',
  padding: '16px',
  borderRadius: '20px',
} as const

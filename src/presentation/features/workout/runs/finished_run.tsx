import AddRounded from '@mui/icons-material/AddRounded'
import CloudDoneRounded from '@mui/icons-material/CloudDoneRounded'
import CloudUploadRounded from '@mui/icons-material/CloudUploadRounded'
import { Box, Button, Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import { PersonRow } from '../shared/person_row'
import { RunSummary } from './run_summary'

interface FinishedRunProps {
  run: WorkoutRun
  /** Sends the result again. Without it, the page does not show whether the result was sent. */
  onSend?: () => void
}

/** The result of a finished run, and whether the service has received it. */
export function FinishedRun({ run, onSend }: FinishedRunProps) {
  const translate = useTranslate()
  const { status, syncStatus, syncFailure, startedAtUtc, completedAtUtc, recordedByUserId } = run
  const blockedBecause = syncStatus === 'blocked' ? explainRefusal(syncFailure) : null
  const day = (title: TextKey, date: Date | null) =>
    date && (
      <Typography>
        {translate.get(title)}: {toCalendarDate(date, translate.language)}
      </Typography>
    )
  return (
    <Stack spacing="12px">
      <RunSummary
        title={outcomeText(run)}
        isIncomplete={status === 'incomplete'}
        done={run.completedStages}
        total={run.totalStages}
        notes={run.notes}
      />
      {onSend && (
        <Button
          startIcon={syncStatus === 'synced' ? <CloudDoneRounded /> : <CloudUploadRounded />}
          onClick={onSend}
          sx={{ alignSelf: 'end' }}
        >
          {translate.get(`workout.sync.${syncStatus}`)}
        </Button>
      )}
      {blockedBecause && <Typography color="error">{translate.get(blockedBecause)}</Typography>}
      {day('workout.execution.actual_start', startedAtUtc)}
      {day('workout.execution.actual_end', completedAtUtc)}
      {run.isExtra && (
        <Box sx={{ display: 'flex', gap: '8px' }}>
          <AddRounded />
          <Typography>{translate.get('workout.execution.extra')}</Typography>
        </Box>
      )}
      {recordedByUserId && (
        <PersonRow userId={recordedByUserId} subtitle={translate.get('workout.report.recorded_by')} />
      )}
    </Stack>
  )
}

export const outcomeText = ({ status }: WorkoutRun): TextKey =>
  status === 'incomplete' ? 'workout.execution.incomplete' : 'workout.guided.finished'

const explainedRefusals = [
  'workout.report.invalid_stages',
  'workout.report.conflict',
  'workout.report.occurrence_conflict',
] as const

function explainRefusal(code: string | null): TextKey | null {
  if (code === 'forbidden' || code === 'authentication_error' || code === 'not_found') {
    return 'workout.sync.access_blocked'
  }
  return explainedRefusals.find((known) => known === code) ?? null
}

import { LinearProgress, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignmentProgress } from '@/domain/workout/assignments/workout_assignment'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'

/** How much of an assigned program is done. */
export function WorkoutProgressSummary({ progress }: { progress: WorkoutAssignmentProgress }) {
  const translate = useTranslate()
  const { targetSessions: target, endedTargetSessions: ended, completeTargetSessions: complete } = progress
  return (
    <AppFormCard>
      <Stack spacing="8px">
        <Typography variant="bodySmall">{translate.get('workout.execution.calendar_hint')}</Typography>
        {target === null ? (
          <>
            <Typography>{translate.get('workout.execution.unlimited')}</Typography>
            <Typography>
              {translate.get('workout.execution.complete_count', { n: progress.completedSessions })}
            </Typography>
            <Typography>
              {translate.get('workout.execution.incomplete_count', { n: progress.incompleteSessions })}
            </Typography>
          </>
        ) : (
          <>
            <Typography>
              {translate.get('workout.execution.progress_summary', {
                ended,
                target,
                complete,
                incomplete: ended - complete,
              })}
            </Typography>
            <LinearProgress
              variant="determinate"
              value={target < 1 ? 0 : Math.min(100, (100 * complete) / target)}
              aria-hidden
            />
            {progress.targetReached && <Typography>{translate.get('workout.execution.reached')}</Typography>}
          </>
        )}
        {progress.extraSessions > 0 && (
          <Typography>
            {translate.get('workout.execution.extra_count', { n: progress.extraSessions })}
          </Typography>
        )}
      </Stack>
    </AppFormCard>
  )
}

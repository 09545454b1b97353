import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import RadioButtonUncheckedRounded from '@mui/icons-material/RadioButtonUncheckedRounded'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { ExecutionPlan, ExecutionStep } from '@/domain/workout/runs/execution_plan'
import { MovementMedia } from '../media/movement_media'
import { PrescribedRow } from '../shared/prescribed_row'
import { WorkoutSetCard, WorkoutSetCardRow } from '../shared/workout_set_card'

interface PrescribedSetProps {
  plan: ExecutionPlan
  /** A set in one round. */
  step: ExecutionStep
  /** The set's place in the group, from 1. */
  place: number
  accountId: string
  /** The number of finished stages. With it, rows show whether they are done, instead of pictures and videos. */
  completed?: number
}

/** The rows of a set, with their targets and loads. */
export function PrescribedSet({ plan, step, place, accountId, completed }: PrescribedSetProps) {
  const translate = useTranslate()
  const stages = plan.stages.slice(step.first, step.end)
  return (
    <WorkoutSetCard title={translate.get('workout.program.set_name', { n: place })}>
      {stages.map(({ id, row, load }, at) => {
        const isDone = completed !== undefined && step.first + at < completed
        // Leaves out the calculated loads, because an old run may have been done with other measurements.
        const known = completed === undefined ? load : undefined
        return (
          <WorkoutSetCardRow key={id}>
            <Box sx={{ display: 'flex', gap: '12px' }}>
              {completed !== undefined && <DoneIcon isDone={isDone} />}
              <Box sx={{ flex: 1, minWidth: 0 }}>
                <PrescribedRow row={row} place={at} total={stages.length} load={known} />
                {completed === undefined && (
                  <MovementMedia form="strip" accountId={accountId} attachments={row.attachments} />
                )}
              </Box>
            </Box>
          </WorkoutSetCardRow>
        )
      })}
    </WorkoutSetCard>
  )
}

function DoneIcon({ isDone }: { isDone: boolean }) {
  const translate = useTranslate()
  const Icon = isDone ? CheckCircleRounded : RadioButtonUncheckedRounded
  return (
    <Icon
      color={isDone ? 'primary' : 'disabled'}
      titleAccess={translate.get(isDone ? 'workout.rows.logged' : 'workout.rows.pending')}
    />
  )
}

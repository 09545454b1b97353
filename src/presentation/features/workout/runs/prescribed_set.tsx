import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import RadioButtonUncheckedRounded from '@mui/icons-material/RadioButtonUncheckedRounded'
import { Box, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { ExecutionPlan, ExecutionStep } from '@/domain/workout/runs/execution_plan'
import { MovementMedia } from '../media/movement_media'
import { describePrescription } from '../shared/describe_prescription'
import { WorkoutSetCard, WorkoutSetCardRow } from '../shared/workout_set_card'
import { WorkoutTag } from '../shared/workout_tag'

interface PrescribedSetProps {
  plan: ExecutionPlan
  /** A set in one round. */
  step: ExecutionStep
  /** Its place in the group, from 1. */
  place: number
  accountId: string
  /** Tells which rows are done, in place of showing how they are done. */
  completed?: number
}

/** What a set asks for, row by row. */
export function PrescribedSet({ plan, step, place, accountId, completed }: PrescribedSetProps) {
  const translate = useTranslate()
  const stages = plan.stages.slice(step.first, step.end)
  return (
    <WorkoutSetCard title={translate.get('workout.program.set_name', { n: place })}>
      {stages.map(({ id, row, load }, at) => {
        const isDone = completed !== undefined && step.first + at < completed
        // What was done long ago was done with other measurements.
        const known = completed === undefined ? load : undefined
        const restLabel = at === stages.length - 1 ? 'workout.rows.rest_set' : 'workout.rows.rest_row'
        return (
          <WorkoutSetCardRow key={id}>
            <Box sx={{ display: 'flex', gap: '12px' }}>
              {completed !== undefined && <DoneIcon isDone={isDone} />}
              <Box sx={{ flex: 1, minWidth: 0 }}>
                <Typography
                  variant="titleMedium"
                  component="h4"
                  dir="auto"
                  sx={{ textAlign: 'left', fontWeight: 700 }}
                >
                  {row.movementName}
                </Typography>
                {stages.length > 1 && (
                  <Typography variant="bodySmall">
                    {translate.get('workout.rows.position', { n: at + 1, total: stages.length })}
                  </Typography>
                )}
                <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', marginTop: '8px' }}>
                  {describePrescription(translate, { ...row, notes: null }, { load: known, restLabel }).map(
                    (text) => (
                      <WorkoutTag key={text} text={text} />
                    ),
                  )}
                </Box>
                {row.notes && (
                  <Typography variant="bodyMedium" dir="auto" sx={notesStyle}>
                    {row.notes}
                  </Typography>
                )}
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

const notesStyle = { marginTop: '8px', textAlign: 'left', whiteSpace: 'pre-line' } as const

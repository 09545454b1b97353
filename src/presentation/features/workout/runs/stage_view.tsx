import { Box, LinearProgress, Stack, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import {
  type ExecutionPlan,
  type ExecutionStep,
  type StageRange,
  shareDone,
} from '@/domain/workout/runs/execution_plan'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { MovementMedia } from '../media/movement_media'
import { describePrescription } from '../shared/describe_prescription'
import { IntensityInfoButton } from '../shared/intensity_info_button'
import { WorkoutTag } from '../shared/workout_tag'
import { Metrics, metricsOf } from './metrics'
import { RunSurface } from './run_surface'

interface StageViewProps {
  plan: ExecutionPlan
  /** The index of the stage in the plan. */
  index: number
  completed: number
  accountId: string
}

/** One movement with its target, in letters that can be read when the phone lies on the floor. */
export function StageView({ plan, index, completed, accountId }: StageViewProps) {
  const translate = useTranslate()
  const stage = plan.stages[index]
  if (!stage) return null
  const { row, round, step, load } = stage
  const { section, block } = step.group
  const { steps } = plan
  const place = steps.indexOf(step)
  const finished = steps.filter((one) => isFinished(one, completed)).length
  const count = (value: number) => formatNumber(value, translate.language)
  return (
    <Stack spacing="12px">
      <div>
        <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
          <Typography variant="labelLarge">
            {translate.get('workout.guided.step', { n: place + 1, total: steps.length })}
          </Typography>
          <Typography variant="labelLarge" dir="ltr">
            {count(finished)} / {count(steps.length)}
          </Typography>
        </Box>
        <LinearProgress
          variant="determinate"
          value={(100 * finished) / steps.length}
          aria-label={translate.get('workout.guided.history')}
          sx={{ height: 8, marginTop: '8px', borderRadius: 4 }}
        />
      </div>
      <Box sx={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: '8px' }}>
        <Typography variant="bodyLarge" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {[section.name, block.name].filter(Boolean).join(' / ')}
        </Typography>
        {block.roundsCount > 1 && <WorkoutTag text={translate.get('workout.rows.round', { n: round })} />}
      </Box>
      <RunSurface>
        <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', minHeight: 32 }}>
          <Typography variant="labelLarge" sx={({ roles }) => ({ color: roles.primary })}>
            {translate.get(index < completed ? 'workout.rows.logged' : 'workout.focus.now')}
          </Typography>
          <MovementMedia form="button" accountId={accountId} attachments={row.attachments} />
        </Box>
        <WrittenText
          variant="displaySmall"
          component="h2"
          sx={({ roles }) => ({
            marginBlock: '4px 16px',
            fontWeight: 800,
            color: roles.onSurface,
          })}
        >
          {row.movementName}
        </WrittenText>
        <RunSurface isEmphasized>
          <Sets plan={plan} step={step} completed={completed} trailing={<IntensityInfoButton {...row} />} />
          <Box sx={{ marginTop: '12px' }}>
            <Metrics
              metrics={metricsOf(describePrescription(translate, { ...row, notes: null }, { load }))}
            />
          </Box>
          {step.end - step.first > 1 && (
            <Typography variant="bodyLarge" sx={{ marginTop: '12px' }}>
              {translate.get('workout.guided.current_row', {
                n: index - step.first + 1,
                total: step.end - step.first,
              })}
            </Typography>
          )}
        </RunSurface>
      </RunSurface>
      {row.notes && (
        <RunSurface>
          <Typography variant="labelLarge" component="h3">
            {translate.get('workout.focus.coach_note')}
          </Typography>
          <WrittenText variant="titleLarge" component="p">
            {row.notes}
          </WrittenText>
        </RunSurface>
      )}
    </Stack>
  )
}

interface SetsProps {
  plan: ExecutionPlan
  step: ExecutionStep
  completed: number
  trailing: ReactNode
}

/** The sets of the group in this round, and which of them are done. */
function Sets({ plan, step, completed, trailing }: SetsProps) {
  const translate = useTranslate()
  const sets = plan.steps.filter(({ group, round }) => group === step.group && round === step.round)
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="titleMedium" component="p">
          {translate.get('workout.guided.set_of', { n: sets.indexOf(step) + 1, total: sets.length })}
        </Typography>
        {trailing}
      </Box>
      <Box aria-hidden sx={{ display: 'flex', gap: '4px', marginTop: '8px' }}>
        {sets.map((one) => (
          <Box
            key={one.first}
            sx={({ roles }) => ({
              flex: 1,
              height: 8,
              borderRadius: 4,
              backgroundColor:
                isFinished(one, completed) || one === step ? roles.primary : roles.outlineVariant,
              opacity: one === step && !isFinished(one, completed) ? 0.5 : 1,
            })}
          />
        ))}
      </Box>
    </>
  )
}

const isFinished = (range: StageRange, completed: number): boolean => shareDone(range, completed) === 1

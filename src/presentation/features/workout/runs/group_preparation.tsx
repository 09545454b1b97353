import { Stack, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import type { ExecutionGroup, ExecutionPlan } from '@/domain/workout/runs/execution_plan'
import { PrescribedSet } from './prescribed_set'
import { RunSurface } from './run_surface'

interface GroupPreparationProps {
  plan: ExecutionPlan
  group: ExecutionGroup
  accountId: string
}

/** Shows the next group of sets before it begins, so that the athlete can get everything ready. */
export function GroupPreparation({ plan, group, accountId }: GroupPreparationProps) {
  const translate = useTranslate()
  const firstRound = plan.steps.filter((step) => step.group === group && step.round === 1)
  return (
    <Stack spacing="12px">
      <RunSurface>
        <Typography variant="headlineSmall" component="h2" sx={{ fontWeight: 800 }}>
          {translate.get('workout.execution.prepare_group')}
        </Typography>
        <Typography variant="titleMedium" component="p" sx={{ marginTop: '4px' }}>
          {[group.section.name, group.block.name].filter(Boolean).join(' / ')}
        </Typography>
        <Typography variant="bodyLarge" sx={{ marginTop: '8px' }}>
          {translate.get('workout.execution.prepare_group_hint')}
        </Typography>
        <Typography variant="bodyLarge" sx={{ marginTop: '8px' }}>
          {translate.get('workout.block.rounds')}: {formatNumber(group.block.roundsCount, translate.language)}
        </Typography>
      </RunSurface>
      {firstRound.map((step, place) => (
        <PrescribedSet key={step.first} plan={plan} step={step} place={place + 1} accountId={accountId} />
      ))}
    </Stack>
  )
}

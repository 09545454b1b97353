import { Box, LinearProgress, Stack } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import {
  currentRound,
  type ExecutionGroup,
  type ExecutionPlan,
  shareDone,
} from '@/domain/workout/runs/execution_plan'
import { FoldedCard } from '@/presentation/shared/layout/folded_card'
import { PrescribedSet } from './prescribed_set'

interface RunOverviewProps {
  plan: ExecutionPlan
  completed: number
  accountId: string
}

/** The whole session, folded at first: its groups with their rounds, and how much of them is done. */
export function RunOverview({ plan, ...run }: RunOverviewProps) {
  const translate = useTranslate()
  return (
    <FoldedCard title={translate.get('workout.guided.overview')}>
      <Stack spacing="8px" sx={{ padding: '0 12px 12px' }}>
        {plan.groups.map((group) => (
          <Group key={group.first} plan={plan} group={group} {...run} />
        ))}
      </Stack>
    </FoldedCard>
  )
}

function Group({ plan, group, completed, accountId }: RunOverviewProps & { group: ExecutionGroup }) {
  const translate = useTranslate()
  const { section, block } = group
  const inSection = section.blocks.indexOf(block) + 1
  const name = block.name || translate.get('workout.block.custom')
  const round = currentRound(plan, group, completed)
  const steps = plan.steps.filter((step) => step.group === group)
  const rounds = Array.from({ length: block.roundsCount }, (_, index) => index + 1)
  return (
    <FoldedCard
      title={translate.get('workout.guided.group_title', { section: section.name, n: inSection, name })}
      subtitle={translate.get('workout.guided.round_of', { n: round, total: block.roundsCount })}
    >
      <Stack spacing="8px" sx={{ padding: '0 12px 12px' }}>
        <LinearProgress variant="determinate" value={100 * shareDone(group, completed)} aria-hidden />
        {rounds.map((one) => (
          <FoldedCard
            key={one}
            title={translate.get('workout.rows.round', { n: one })}
            isOpenAtFirst={one === round}
          >
            <Box sx={{ display: 'grid', gap: '8px' }}>
              {steps
                .filter((step) => step.round === one)
                .map((step, place) => (
                  <PrescribedSet
                    key={step.first}
                    plan={plan}
                    step={step}
                    place={place + 1}
                    accountId={accountId}
                    completed={completed}
                  />
                ))}
            </Box>
          </FoldedCard>
        ))}
      </Stack>
    </FoldedCard>
  )
}

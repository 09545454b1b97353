import { Stack, Typography } from '@mui/material'
import { useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { LoadBasis } from '@/domain/workout/programs/prescription'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import { planExecution } from '@/domain/workout/runs/execution_plan'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PrescribedSet } from '../runs/prescribed_set'

interface SessionPreviewPageProps {
  accountId: string
  session: WorkoutProgramSession
  basis: LoadBasis
}

/** All that a session asks of its athlete, before they begin. */
export function SessionPreviewPage({ accountId, session, basis }: SessionPreviewPageProps) {
  const translate = useTranslate()
  const plan = useMemo(() => planExecution(session, basis), [session, basis])
  return (
    <AppScaffold title={session.name}>
      <Stack spacing="24px" sx={{ maxWidth: 784, marginInline: 'auto', padding: '12px' }}>
        {plan.groups.length === 0 && (
          <Typography>{translate.get('workout.preview.empty_sections')}</Typography>
        )}
        {plan.groups.map((group) => (
          <Stack key={group.first} spacing="8px">
            <Typography variant="titleMedium" component="h2" sx={{ fontWeight: 700 }}>
              {[group.section.name, group.block.name].filter(Boolean).join(' / ')}
            </Typography>
            <Typography variant="bodyMedium">
              {translate.get('workout.preview.rounds', { n: group.block.roundsCount })}
            </Typography>
            {plan.steps
              .filter((step) => step.group === group && step.round === 1)
              .map((step, place) => (
                <PrescribedSet
                  key={step.first}
                  plan={plan}
                  step={step}
                  place={place + 1}
                  accountId={accountId}
                />
              ))}
          </Stack>
        ))}
      </Stack>
    </AppScaffold>
  )
}

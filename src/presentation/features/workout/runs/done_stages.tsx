import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { ExecutionPlan } from '@/domain/workout/runs/execution_plan'
import { FoldedCard } from '@/presentation/shared/layout/folded_card'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'

interface DoneStagesProps {
  plan: ExecutionPlan
  completed: number
  onLook: (stage: number) => void
}

/** Shows the last finished stage, and unfolds to a list of all of them, newest first. */
export function DoneStages({ plan, completed, onLook }: DoneStagesProps) {
  const translate = useTranslate()
  const last = plan.stages[completed - 1]
  if (!last) return null
  return (
    <FoldedCard
      icon={HistoryRounded}
      title={last.row.movementName}
      subtitle={translate.get('workout.rows.logged')}
    >
      <List plan={plan} completed={completed} onLook={onLook} />
    </FoldedCard>
  )
}

/** A virtualized list, because there can be thousands of stages. */
function List({ plan, completed, onLook }: DoneStagesProps) {
  const translate = useTranslate()
  const list = useRef<HTMLDivElement>(null)
  const newestFirst = Array.from({ length: completed }, (_, place) => completed - 1 - place)
  return (
    <Box ref={list} sx={{ height: completed === 1 ? 88 : 240, overflow: 'auto' }}>
      <Virtualizer data={newestFirst} scrollRef={list}>
        {(index) => (
          <ButtonBase key={index} onClick={() => onLook(index)} sx={rowStyle}>
            <WrittenText variant="titleMedium" component="span" noWrap sx={{ maxWidth: '100%' }}>
              {plan.stages[index]?.row.movementName}
            </WrittenText>
            <Typography variant="bodySmall" component="span">
              {translate.get('workout.rows.logged')} ·{' '}
              {translate.get('workout.rows.round', { n: plan.stages[index]?.round ?? 1 })}
            </Typography>
          </ButtonBase>
        )}
      </Virtualizer>
    </Box>
  )
}

const rowStyle = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'start',
  width: '100%',
  minHeight: 64,
  padding: '8px 16px',
} as const

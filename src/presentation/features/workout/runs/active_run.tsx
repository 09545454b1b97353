import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import TimerOutlined from '@mui/icons-material/TimerOutlined'
import { Box, Stack, type SvgIcon, Typography } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type ExecutionPlan, restAfter } from '@/domain/workout/runs/execution_plan'
import { awaitsGroup, type RunPosition } from '@/domain/workout/runs/run_position'
import { DoneStages } from './done_stages'
import { GroupPreparation } from './group_preparation'
import { RestCountdown } from './rest_countdown'
import { RunSummary } from './run_summary'
import { StageView } from './stage_view'

interface ActiveRunProps {
  accountId: string
  plan: ExecutionPlan
  completed: number
  position: RunPosition
  secondsLeft: () => number
  onExtendRest: () => void
  onLook: (stage: number) => void
}

/** Shows what the athlete needs now: the movement to do, the running rest, or what to prepare. */
export function ActiveRun({
  accountId,
  plan,
  completed,
  position,
  secondsLeft,
  onExtendRest,
  onLook,
}: ActiveRunProps) {
  const { rest, reviewed, pausedAt } = position
  const { stages } = plan
  const current = stages[completed]
  const isPreparing = reviewed === null && awaitsGroup(position, { plan, completed })
  const waiting = rest ? (
    <RestCountdown
      rest={rest}
      secondsLeft={secondsLeft}
      isPaused={pausedAt !== null}
      isCompact={isPreparing}
      onExtend={onExtendRest}
    />
  ) : (
    pausedAt !== null && <Paused />
  )
  if (isPreparing && current) {
    return (
      <Entering id={`prepare-${completed}`}>
        {waiting}
        <GroupPreparation plan={plan} group={current.step.group} accountId={accountId} />
      </Entering>
    )
  }
  if (rest) {
    return (
      <>
        <Entering id={`rest-${completed}`}>{waiting}</Entering>
        {current && <UpNext movement={current.row.movementName} />}
      </>
    )
  }
  const focused = reviewed ?? completed
  const next = stages[focused + 1]
  return (
    <>
      {waiting}
      <DoneStages plan={plan} completed={completed} onLook={onLook} />
      {!current && <RunSummary title="workout.guided.all_done" done={completed} total={stages.length} />}
      <Entering id={`row-${focused}`}>
        <StageView plan={plan} index={focused} completed={completed} accountId={accountId} />
      </Entering>
      {reviewed === null && next && (
        <>
          <RestAhead plan={plan} stage={focused} />
          <UpNext movement={next.row.movementName} />
        </>
      )}
    </>
  )
}

function Paused() {
  return (
    <Typography variant="headlineSmall" component="p" sx={{ fontWeight: 700 }}>
      {useTranslate().get('workout.guided.paused')}
    </Typography>
  )
}

const rise = keyframes`from { opacity: 0; transform: translateY(8%) }`

/** Slides its content up from below whenever `id` changes. */
function Entering({ id, children }: { id: string; children: ReactNode }) {
  return (
    <Stack
      key={id}
      spacing="12px"
      sx={{
        '@media (prefers-reduced-motion: no-preference)': {
          animation: `${rise} 280ms cubic-bezier(0.33, 1, 0.68, 1)`,
        },
      }}
    >
      {children}
    </Stack>
  )
}

function RestAhead({ plan, stage }: { plan: ExecutionPlan; stage: number }) {
  const translate = useTranslate()
  const rest = restAfter(plan, stage)
  if (!rest) return null
  const length = translate.get('workout.execution.seconds', { n: rest.seconds })
  return <Ahead icon={TimerOutlined}>{`${translate.get(rest.label)} · ${length}`}</Ahead>
}

function UpNext({ movement }: { movement: string }) {
  const translate = useTranslate()
  return (
    <Ahead icon={FitnessCenterRounded}>
      {translate.get('workout.execution.up_next')} · <bdi>{movement}</bdi>
    </Ahead>
  )
}

function Ahead({ icon: Icon, children }: { icon: typeof SvgIcon; children: ReactNode }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '12px',
        paddingInline: '16px',
        color: roles.onSurfaceVariant,
      })}
    >
      <Icon />
      <Typography variant="titleMedium" component="p" sx={{ color: 'inherit' }}>
        {children}
      </Typography>
    </Box>
  )
}

import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import ReplayRounded from '@mui/icons-material/ReplayRounded'
import { Box, IconButton, Stack, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useScreenAwake } from '@/platform/screen/use_screen_awake'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { AppScaffold, BackButton } from '@/presentation/shared/layout/app_scaffold'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { ActiveRun } from './active_run'
import { NextStep } from './next_step'
import { PauseButton } from './pause_button'
import { RunSummary } from './run_summary'
import { SpokenStep } from './spoken_step'
import { StartButton, startStyle } from './start_button'
import { useScrollToTop } from './use_scroll_to_top'
import type { WorkoutRunCubit } from './workout_run_cubit'

interface SessionDemoPageProps {
  /** The name of the session. */
  name: string
  /** Creates a run that is not recorded. Called again for each restart. */
  createCubit: () => WorkoutRunCubit
}

/** A page on which a session can be tried, as an athlete will do it. */
export function SessionDemoPage({ name, createCubit }: SessionDemoPageProps) {
  const translate = useTranslate()
  const accountId = useAccountId()
  const [attempt, setAttempt] = useState(1)
  const cubit = useOwned(createCubit, `${attempt}`)
  const state = useCubitState(cubit)
  const { run, plan, position, phase, isBusy } = state
  const completed = run?.completedStages ?? 0
  const isStarted = run?.status === 'inProgress'
  const isDone = isStarted && phase === 'done'
  useScreenAwake(isStarted && phase !== 'paused' && !isDone)
  useLoadInFront(cubit.load)
  const scroller = useScrollToTop(completed)
  const restart = () => setAttempt(attempt + 1)

  const content = () => {
    if (!plan || !accountId) return null
    if (!isStarted) {
      return (
        <Box sx={startStyle}>
          <StartButton isDisabled={isBusy} onStart={cubit.start} />
        </Box>
      )
    }
    return (
      <Stack spacing="12px" sx={{ maxWidth: 784, marginInline: 'auto', padding: '12px' }}>
        <Typography>{translate.get('workout.demo.notice')}</Typography>
        {isDone ? (
          <RunSummary title="workout.guided.finished" done={completed} total={plan.stages.length} />
        ) : (
          <ActiveRun
            accountId={accountId}
            plan={plan}
            completed={completed}
            position={position}
            secondsLeft={cubit.secondsLeft}
            onExtendRest={cubit.extendRest}
            onLook={cubit.look}
          />
        )}
      </Stack>
    )
  }
  return (
    <AppScaffold
      title={name.trim() || translate.get('workout.preview.unnamed_session')}
      leading={<BackButton label="workout.demo.exit" />}
      fixed
      actions={
        <>
          {isStarted && !isDone && <PauseButton isPaused={phase === 'paused'} onToggle={cubit.togglePause} />}
          <IconButton aria-label={translate.get('workout.demo.restart')} onClick={restart}>
            <ReplayRounded />
          </IconButton>
        </>
      }
      bottom={
        isStarted && (
          <NextStep
            cubit={cubit}
            last={['workout.demo.restart', restart]}
            icon={isDone ? ReplayRounded : PlayArrowRounded}
          />
        )
      }
    >
      <SpokenStep state={state} />
      <Box ref={scroller} sx={{ height: '100%', overflow: 'auto' }}>
        {content()}
      </Box>
    </AppScaffold>
  )
}

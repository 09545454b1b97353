import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import FlagRounded from '@mui/icons-material/FlagRounded'
import HomeRounded from '@mui/icons-material/HomeRounded'
import LockOutlined from '@mui/icons-material/LockOutlined'
import { Box, Button, IconButton, Stack, Typography } from '@mui/material'
import { type ReactNode, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator, useRouteHold } from '@/platform/navigation/navigator_view'
import { useScreenAwake } from '@/platform/screen/use_screen_awake'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { MovementMedia } from '../media/movement_media'
import { PersonRow } from '../shared/person_row'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { ActiveRun } from './active_run'
import { askToFinish } from './finish_run_dialog'
import { FinishedRun } from './finished_run'
import { NextStep } from './next_step'
import { PauseButton } from './pause_button'
import { barStyle } from './run_actions'
import { RunOverview } from './run_overview'
import { SpokenStep } from './spoken_step'
import { StartButton, startStyle } from './start_button'
import { useScrollToTop } from './use_scroll_to_top'
import { isOver, type WorkoutRunCubit, type WorkoutRunState } from './workout_run_cubit'

interface WorkoutRunPageProps {
  accountId: string
  createCubit: () => WorkoutRunCubit
  /** The athlete whose results a coach records. */
  athleteId?: string
  /** The run can be looked at, but not started or continued. */
  isReadOnly?: boolean
}

/** The page on which a session is done, from its start to its result. */
export function WorkoutRunPage({
  accountId,
  createCubit,
  athleteId,
  isReadOnly = false,
}: WorkoutRunPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const { run, plan, position, phase, isBusy } = state
  const completed = run?.completedStages ?? 0
  const isActive = run?.status === 'inProgress' && plan !== null && !isReadOnly
  useNotices(cubit)
  // No update of the application may interrupt the athlete, not even on the summary.
  useRouteHold(!isReadOnly)
  useScreenAwake(isActive && phase !== 'paused')
  useLoadInFront(cubit.load)
  const scroller = useScrollToTop(completed)
  const attachments = useMemo(() => plan?.stages.flatMap(({ row }) => row.attachments) ?? [], [plan])

  const finish = async () => {
    if (!plan) return
    const notes = await askToFinish(navigator, { done: completed, total: plan.stages.length })
    if (notes !== undefined) await cubit.finish(notes)
  }

  const isFree = phase === 'ready' || phase === 'reviewing'

  const bottom = () => {
    if (isReadOnly || !run) return null
    if (isOver(run)) {
      return (
        athleteId === undefined && (
          <Box sx={barStyle}>
            <Button
              variant="filled"
              fullWidth
              startIcon={<HomeRounded />}
              onClick={() => navigator.popToFirst()}
              sx={{ minHeight: 56 }}
            >
              {translate.get('workout.execution.back_to_dashboard')}
            </Button>
          </Box>
        )
      )
    }
    return (
      isActive && (
        <NextStep
          cubit={cubit}
          last={['workout.session.complete', finish]}
          onFinish={phase === 'ready' || phase === 'done' ? undefined : finish}
        />
      )
    )
  }

  return (
    <ProfileRefreshScope>
      <AppScaffold
        title={translate.get('workout.session.title')}
        fixed
        actions={
          isActive && (
            <>
              {isFree && (
                <IconButton
                  aria-label={translate.get('workout.session.complete')}
                  disabled={isBusy}
                  onClick={finish}
                >
                  <FlagRounded />
                </IconButton>
              )}
              <PauseButton isPaused={phase === 'paused'} onToggle={cubit.togglePause} />
            </>
          )
        }
        bottom={bottom()}
      >
        {!isReadOnly && <SpokenStep state={state} />}
        <Box ref={scroller} sx={{ height: '100%', overflow: 'auto' }}>
          <Content
            state={state}
            onRetry={cubit.load}
            onStart={isReadOnly ? undefined : cubit.start}
            media={<MovementMedia form="strip" accountId={accountId} attachments={attachments} />}
          >
            {athleteId !== undefined && (
              <PersonRow userId={athleteId} subtitle={translate.get('workout.guided.coach_hint')} />
            )}
            {run && isOver(run) && (
              <FinishedRun
                run={run}
                onSend={isReadOnly && run.syncStatus === 'synced' ? undefined : cubit.send}
              />
            )}
            {isActive && plan && (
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
            {!isActive && plan && <RunOverview plan={plan} completed={completed} accountId={accountId} />}
          </Content>
        </Box>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

interface ContentProps {
  state: WorkoutRunState
  onRetry: () => void
  /** Missing if the run can only be looked at. */
  onStart?: () => void
  /** Pictures and videos of the whole session. The athlete can download them here before training without a network. */
  media: ReactNode
  children: ReactNode
}

/** The run with its notices or, in its place, the start button, a placeholder or an error. */
function Content({ state, onRetry, onStart, media, children }: ContentProps) {
  const translate = useTranslate()
  const { run, plan, isPositionLost, isBusy, failure } = state
  if (!run) {
    if (!failure) return <WorkoutPageSkeleton cards={4} margin={12} />
    return (
      <AppRetryFeedback
        icon={CloudOffRounded}
        title={translate.get('workout.session.load_failed')}
        message={translate.explain(failure)}
        onRetry={onRetry}
      />
    )
  }
  if (run.status === 'planned' && onStart) {
    return (
      <Box sx={startStyle}>
        <StartButton isDisabled={isBusy || !plan || plan.stages.length === 0} onStart={onStart} />
        <Box sx={{ width: '100%', maxWidth: 760, alignSelf: 'end' }}>{media}</Box>
      </Box>
    )
  }
  return (
    <Stack spacing="12px" sx={{ maxWidth: 784, marginInline: 'auto', padding: '12px' }}>
      {isPositionLost && <Typography>{translate.get('workout.guided.position_reset')}</Typography>}
      {run.status === 'inProgress' && !plan && (
        <Box sx={{ display: 'flex', gap: '8px' }}>
          <LockOutlined />
          <Typography>{translate.get('workout.execution.read_only')}</Typography>
        </Box>
      )}
      {children}
      {run.status !== 'inProgress' && media}
    </Stack>
  )
}

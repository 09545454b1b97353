/*
 * Connects a sport's home page to its cubit and chooses between the numbers and a substitute for
 * them. The page tells the cubit when it is visible; the cubit's state then comes back through the
 * hooks. As soon as there are statistics, the children draw them and Freshness reports on them
 * from above. Without statistics, NoStatistics shows loading, provisioning or a failure. So a
 * failed refresh does not remove numbers that are still in the state.
 */
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import LockRounded from '@mui/icons-material/LockRounded'
import { Box, LinearProgress, Typography } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { isDenial } from '@/domain/workout/dashboards/dashboard_repository'
import type { DashboardStatistics } from '@/domain/workout/dashboards/dashboard_statistics'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppLoadingFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { Late } from '@/presentation/shared/feedback/late'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { useToday } from '@/presentation/shared/pickers/use_today'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import type { DashboardCubit } from './dashboard_cubit'

interface SportsHomeProps {
  createCubit: () => DashboardCubit
  /** The tab with the home page is selected. */
  isActive: boolean
  /** `isOfToday`: whether the numbers are from today. */
  children: (statistics: DashboardStatistics, isOfToday: boolean) => ReactNode
}

/** The home page of a sport. Shows the stored numbers at once, and requests new ones if these may be outdated. */
export function SportsHome({ createCubit, isActive, children }: SportsHomeProps) {
  const cubit = useOwned(createCubit)
  const { statistics, isOfToday } = useCubitState(cubit)
  // Both are needed: the tab can be selected while another page lies in front of it.
  const isVisible = useIsInFront() && isActive
  // The value itself is not used in the effect. A new day makes the effect run again although the
  // visibility is unchanged, and this call leads the cubit to ask for the numbers of that day.
  const today = useToday()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day needs new numbers
  useEffect(() => cubit.setVisible(isVisible), [cubit, isVisible, today])
  return (
    <PullToRefresh onRefresh={cubit.refresh}>
      {statistics ? (
        <>
          <Freshness cubit={cubit} />
          <Box sx={{ maxWidth: 1040, marginInline: 'auto', padding: '12px 16px 24px' }}>
            {children(statistics, isOfToday)}
          </Box>
        </>
      ) : (
        <NoStatistics cubit={cubit} />
      )}
    </PullToRefresh>
  )
}

function NoStatistics({ cubit }: { cubit: DashboardCubit }) {
  const translate = useTranslate()
  const { activity, failure } = useCubitState(cubit)
  // Comes before the general loading case, because provisioning is an activity too and would
  // otherwise show only the skeleton.
  if (activity === 'provisioning') {
    return (
      <AppLoadingFeedback
        title={translate.get('label.workspace_access_provisioning_title')}
        message={translate.get('label.workspace_access_provisioning')}
      />
    )
  }
  // The skeleton also covers the moment before the first request, when there is neither an
  // activity nor a failure. During a retry it replaces the old failure. Below this line a failure
  // is certain.
  if (activity || !failure) return <WorkoutPageSkeleton cards={3} />
  // A denial changes the icon and the title only; the retry stays available, and the message
  // explains the failure in both cases.
  const isDenied = isDenial(failure)
  return (
    <AppRetryFeedback
      icon={isDenied ? LockRounded : CloudOffRounded}
      title={translate.get(isDenied ? 'label.workspace_access_denied' : 'workout.member.load_failed')}
      message={translate.explain(failure)}
      onRetry={cubit.refresh}
    />
  )
}

/**
 * Tells whether the numbers are up to date. Always has space for the progress bar, which would move the page otherwise.
 */
function Freshness({ cubit }: { cubit: DashboardCubit }) {
  const translate = useTranslate()
  const { activity, isStale } = useCubitState(cubit)
  // The bar and the notice exclude each other: while something is running, the notice and its
  // retry button are gone, so a second request cannot be started from there. If the numbers are
  // still stale afterwards, the notice returns.
  return (
    <>
      <Box sx={{ height: 4 }}>
        {activity && (
          <Late>
            <LinearProgress />
          </Late>
        )}
      </Box>
      {isStale && !activity && (
        <Box
          role="status"
          sx={({ roles }) => ({
            display: 'flex',
            alignItems: 'center',
            gap: '8px',
            paddingInline: '16px',
            color: roles.onSurfaceVariant,
          })}
        >
          <Typography variant="bodySmall" sx={{ flex: 1 }}>
            {translate.get('workout.dashboard.stale')}
          </Typography>
          <RetryButton onRetry={cubit.refresh} />
        </Box>
      )}
    </>
  )
}

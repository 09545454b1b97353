/*
 * Lays out an athlete's home page from one statistics object: a title, a card or notice for today,
 * and a row of number tiles. It keeps no state, and taps go back to the caller through the
 * callbacks. The flag for the day gates what is said about today: with numbers of another day the
 * totals are still shown, but the session and the count of the day are not. NoSession serves both
 * an unknown day and an empty one, with different texts and the same button to the plans.
 */
import AssignmentTurnedInRounded from '@mui/icons-material/AssignmentTurnedInRounded'
import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import TrendingUpRounded from '@mui/icons-material/TrendingUpRounded'
import { Box, Button, Stack, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { MemberDailySession, MemberStatistics } from '@/domain/workout/dashboards/dashboard_statistics'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { Late } from '@/presentation/shared/feedback/late'
import { TodaySessionCard } from '../daily/today_session_card'
import { DashboardTitle } from './dashboard_title'
import { MetricTile, metricsStyle } from './metric_tile'

interface MemberDashboardProps {
  statistics: MemberStatistics
  /** False for the numbers of another day. */
  isOfToday: boolean
  workspace: UserWorkspace
  onOpenPlans: () => void
  onOpenToday: () => void
  /**
   * Gets the session that the statistics carried, so the card and the tile open the same one
   * without a lookup.
   */
  onOpenSession: (session: MemberDailySession) => void
}

/** What an athlete has to train today, and how far they have come. */
export function MemberDashboard({
  statistics,
  isOfToday,
  workspace,
  onOpenPlans,
  onOpenToday,
  onOpenSession,
}: MemberDashboardProps) {
  const translate = useTranslate()
  const { activeAssignmentCount, completedSessionCount, executionCount } = statistics
  // These belong to the day of the numbers, so they are used below only when `isOfToday` is true.
  // The session can be null although the count is 1, which is why the tile tests both before it
  // opens a session directly.
  const { todaySession, todaySessionCount, todayCompletedCount } = statistics
  const write = (value: number) => formatNumber(value, translate.language)
  // Without executions the share is 0, because 0 / 0 would give NaN and end up in the percent
  // text. With 2 of 3 done, the share is about 0.667 and the tile gets 67.
  const share = executionCount === 0 ? 0 : completedSessionCount / executionCount
  // The test for another day must come first, or yesterday's session would appear as today's. With
  // a session and a count of 3, the card offers the whole list and the middle tile opens that list
  // too. With a count of 1, the card gets no callback for the list, and the tile opens the session
  // itself.
  return (
    <Stack spacing="16px">
      <DashboardTitle caption={translate.get('workout.member.dashboard')} workspace={workspace} />
      {!isOfToday ? (
        <Late>
          <NoSession
            title="workout.member.today"
            hint="workout.member.today_unknown"
            onOpenPlans={onOpenPlans}
          />
        </Late>
      ) : todaySession ? (
        <TodaySessionCard
          session={todaySession}
          onOpen={() => onOpenSession(todaySession)}
          onViewAll={todaySessionCount > 1 ? onOpenToday : undefined}
        />
      ) : (
        // Programs with a flexible schedule may still have sessions to choose from.
        <NoSession
          title="workout.member.today_empty"
          hint="workout.member.today_empty_hint"
          onOpenPlans={onOpenPlans}
        />
      )}
      <Box sx={metricsStyle}>
        <div>
          <MetricTile
            icon={AssignmentTurnedInRounded}
            value={write(activeAssignmentCount)}
            label={translate.get('workout.dashboard.active')}
            onOpen={onOpenPlans}
          />
          <MetricTile
            icon={CheckCircleRounded}
            value={isOfToday ? `${write(todayCompletedCount)}/${write(todaySessionCount)}` : '—'}
            label={translate.get('workout.dashboard.today_sessions')}
            onOpen={
              isOfToday && todaySession && todaySessionCount === 1
                ? () => onOpenSession(todaySession)
                : onOpenToday
            }
          />
          <MetricTile
            icon={TrendingUpRounded}
            value={translate.get('label.percent', { n: Math.round(share * 100) })}
            label={translate.get('workout.dashboard.progress')}
            onOpen={onOpenPlans}
          />
        </div>
      </Box>
    </Stack>
  )
}

interface NoSessionProps {
  title: TextKey
  /** A text that refers to the training plans, which the button opens. */
  hint: TextKey
  onOpenPlans: () => void
}

/**
 * Takes text keys and translates them here, so both callers pass plain constants.
 */
function NoSession({ title, hint, onOpenPlans }: NoSessionProps) {
  const translate = useTranslate()
  return (
    <Box
      component="section"
      sx={({ roles }) => ({
        padding: '20px',
        borderRadius: '24px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Typography variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
        {translate.get(title)}
      </Typography>
      <Typography
        variant="bodyMedium"
        sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}
      >
        {translate.get(hint)}
      </Typography>
      <Button
        variant="filled"
        startIcon={<FitnessCenterRounded />}
        onClick={onOpenPlans}
        sx={{ marginTop: '16px' }}
      >
        {translate.get('workout.member.assignments')}
      </Button>
    </Box>
  )
}

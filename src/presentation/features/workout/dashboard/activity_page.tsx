import AssignmentIndOutlined from '@mui/icons-material/AssignmentIndOutlined'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import InboxRounded from '@mui/icons-material/InboxRounded'
import { Box, Button, ButtonBase, Typography } from '@mui/material'
import { memo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { dayNumber } from '@/core/json/calendar_day'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { ActivityKind } from '@/domain/workout/dashboards/dashboard_lists_repository'
import type { MentorDashboardActivity } from '@/domain/workout/dashboards/dashboard_statistics'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useToday } from '@/presentation/shared/pickers/use_today'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { DailySessionTag } from '../daily/daily_session_tag'
import { PersonRow } from '../shared/person_row'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'

interface ActivityPageProps extends Omit<ActivityCardProps, 'activity' | 'today'> {
  categoryId: string
  createList: (day: Date) => PagedCubit<MentorDashboardActivity>
}

/** Includes the session, because an athlete's program may have several on a day. */
export const keyOfActivity = ({ assignmentId, sessionId }: MentorDashboardActivity): string =>
  `${assignmentId}/${sessionId}`

/** The list behind a number on a coach's home page. */
export function ActivityPage({ categoryId, createList, ...card }: ActivityPageProps) {
  const translate = useTranslate()
  const today = useToday()
  const list = useOwned(() => createList(new Date(today)), String(today))
  useLoadInFront(list.load)
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get(`workout.dashboard.${card.kind}`)} fixed>
        <PagedList
          list={list}
          keyOf={keyOfActivity}
          skeleton={<WorkoutPageSkeleton cards={3} margin={0} />}
          empty={
            <AppFeedback
              icon={InboxRounded}
              title={translate.get('workout.dashboard.empty')}
              message={translate.get('workout.dashboard.empty_hint')}
            />
          }
          gap={12}
        >
          {(activity) => <ActivityCard activity={activity} today={today} {...card} />}
        </PagedList>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

interface ActivityCardProps {
  activity: MentorDashboardActivity
  kind: ActivityKind
  /** Local midnight of the present day, as a timestamp. */
  today: number
  onOpen: (activity: MentorDashboardActivity) => void
  /** Lets the coach assign another program to the athlete. */
  onRenew: (activity: MentorDashboardActivity) => void
}

const ActivityCard = memo(function ActivityCard({
  activity,
  kind,
  today,
  onOpen,
  onRenew,
}: ActivityCardProps) {
  const translate = useTranslate()
  const { athleteId, programName, sessionId, sessionName, date, status } = activity
  return (
    <Box sx={({ roles }) => ({ borderRadius: '20px', backgroundColor: roles.surfaceContainerLow })}>
      <ButtonBase
        onClick={() => onOpen(activity)}
        sx={{ display: 'block', width: '100%', padding: '8px', borderRadius: '20px', textAlign: 'left' }}
      >
        <PersonRow userId={athleteId} showWorkspace trailing={<ChevronRightRounded sx={mirroredIcon} />} />
        <Box sx={{ display: 'grid', justifyItems: 'start', gap: '4px', padding: '4px 8px 8px' }}>
          <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
            {programName}
          </WrittenText>
          {sessionName && <WrittenText variant="bodyMedium">{sessionName}</WrittenText>}
          <Typography variant="bodySmall">{toCalendarDate(date, translate.language)}</Typography>
          {kind === 'expiring' && (
            <Typography variant="bodyMedium">
              {translate.get('workout.dashboard.days_left', {
                count: dayNumber(date) - dayNumber(new Date(today)),
              })}
            </Typography>
          )}
          {kind !== 'expiring' && sessionId && <DailySessionTag status={status} />}
        </Box>
      </ButtonBase>
      {kind === 'expiring' && (
        <Button
          variant="outlined"
          startIcon={<AssignmentIndOutlined />}
          onClick={() => onRenew(activity)}
          sx={{ margin: '0 16px 16px' }}
        >
          {translate.get('workout.dashboard.assign_next')}
        </Button>
      )}
    </Box>
  )
})

import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import EventAvailableRounded from '@mui/icons-material/EventAvailableRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import { Box, ButtonBase } from '@mui/material'
import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useToday } from '@/presentation/shared/pickers/use_today'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { DailySessionTag } from './daily_session_tag'

export const keyOfDailySession = ({ assignmentId, sessionId }: MemberDailySession): string =>
  `${assignmentId}/${sessionId}`

interface DailySessionsPageProps {
  createList: (day: Date) => PagedCubit<MemberDailySession>
  onOpen: (session: MemberDailySession) => void
  onOpenPlans: () => void
}

/** The sessions that an athlete has today, including finished ones. */
export function DailySessionsPage({ createList, onOpen, onOpenPlans }: DailySessionsPageProps) {
  const translate = useTranslate()
  const today = useToday()
  const list = useOwned(() => createList(new Date(today)), String(today))
  useLoadInFront(list.load)
  return (
    <AppScaffold title={translate.get('workout.member.today')} fixed>
      <PagedList
        list={list}
        keyOf={keyOfDailySession}
        skeleton={<WorkoutSectionSkeleton cards={3} />}
        empty={
          <AppFeedback
            icon={EventAvailableRounded}
            title={translate.get('workout.member.today_empty')}
            message={translate.get('workout.member.today_empty_hint')}
            action={onOpenPlans}
            actionIcon={FitnessCenterRounded}
            actionLabel={translate.get('workout.member.assignments')}
          />
        }
      >
        {(session) => <DailySessionCard session={session} onOpen={onOpen} />}
      </PagedList>
    </AppScaffold>
  )
}

interface DailySessionCardProps {
  session: MemberDailySession
  onOpen: (session: MemberDailySession) => void
}

const DailySessionCard = memo(function DailySessionCard({ session, onOpen }: DailySessionCardProps) {
  return (
    <ButtonBase
      onClick={() => onOpen(session)}
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        width: '100%',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <FitnessCenterRounded color="primary" />
      <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
        <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
          {session.sessionName}
        </WrittenText>
        <WrittenText variant="bodyMedium" sx={{ marginBlock: '4px 8px' }}>
          {session.programName}
        </WrittenText>
        <DailySessionTag status={session.status} />
      </Box>
      <ChevronRightRounded sx={mirroredIcon} />
    </ButtonBase>
  )
})

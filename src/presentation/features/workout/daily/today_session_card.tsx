import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { Box, Button, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { DailySessionTag } from './daily_session_tag'

interface TodaySessionCardProps {
  session: MemberDailySession
  onOpen: () => void
  /** Only if there are several sessions today. */
  onViewAll?: () => void
}

/** A session that an athlete has today, for the top of their home page. */
export function TodaySessionCard({ session, onOpen, onViewAll }: TodaySessionCardProps) {
  const translate = useTranslate()
  return (
    <Box
      component="section"
      sx={({ roles }) => ({
        display: 'flex',
        flexDirection: 'column',
        gap: '8px',
        padding: '20px',
        borderRadius: '24px',
        backgroundColor: roles.primaryContainer,
        '& > *': { color: roles.onPrimaryContainer },
      })}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
        <FitnessCenterRounded sx={{ fontSize: 32 }} />
        <Typography variant="titleLarge" component="h2" sx={{ color: 'inherit' }}>
          {translate.get('workout.member.today')}
        </Typography>
      </Box>
      <WrittenText variant="headlineSmall" component="p" sx={{ fontWeight: 700 }}>
        {session.sessionName}
      </WrittenText>
      <WrittenText variant="bodyLarge">{session.programName}</WrittenText>
      <div>
        <DailySessionTag status={session.status} />
      </div>
      <Button variant="contained" startIcon={<PlayArrowRounded />} onClick={onOpen} sx={buttonStyle}>
        {translate.get('workout.member.open_today_session')}
      </Button>
      {onViewAll && (
        <Button onClick={onViewAll}>{translate.get('workout.member.other_today_sessions')}</Button>
      )}
    </Box>
  )
}

const buttonStyle = { '&&': { color: 'primary.contrastText' }, minHeight: 56 } as const

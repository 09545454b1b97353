import CalendarTodayRounded from '@mui/icons-material/CalendarTodayRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import VisibilityOutlined from '@mui/icons-material/VisibilityOutlined'
import { Box, Button, IconButton } from '@mui/material'
import { memo } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { weekdayKey } from '@/domain/workout/programs/program_schedule'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { WorkoutTag } from '../shared/workout_tag'

interface SessionTileProps {
  session: WorkoutProgramSession
  /** The unfinished run of the session, or the last one. */
  run: WorkoutRun | undefined
  isHighlighted: boolean
  /** A run of the session is being prepared. */
  isOpening: boolean
  /** Missing if the user may not do the session. */
  onOpen?: (session: WorkoutProgramSession) => void
  onShow?: (session: WorkoutProgramSession) => void
}

/** One session of an assigned program, with its status. */
export const SessionTile = memo(function SessionTile({
  session,
  run,
  isHighlighted,
  isOpening,
  onOpen,
  onShow,
}: SessionTileProps) {
  const translate = useTranslate()
  const status = statusOf(run)
  const start = status === 'workout.execution.continue' ? status : 'workout.session.start'
  return (
    <Box
      sx={({ roles }) => ({
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: isHighlighted ? roles.secondaryContainer : roles.surfaceContainerLow,
      })}
    >
      <Box sx={{ display: 'flex', alignItems: 'start', gap: '12px' }}>
        <FitnessCenterRounded color="primary" />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
            {session.name}
          </WrittenText>
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', marginTop: '8px' }}>
            {session.dayOfWeek !== null && (
              <WorkoutTag
                icon={CalendarTodayRounded}
                text={translate.getByName(weekdayKey(session.dayOfWeek))}
              />
            )}
            <WorkoutTag icon={InfoOutlined} text={translate.get(status)} maxWidth={null} />
          </Box>
        </Box>
        {onShow && (
          <IconButton
            aria-label={translate.get('workout.session.show_details')}
            onClick={() => onShow(session)}
          >
            <VisibilityOutlined />
          </IconButton>
        )}
      </Box>
      {onOpen && (
        <Button
          data-start
          variant={isHighlighted ? 'contained' : 'filled'}
          fullWidth
          disabled={isOpening}
          startIcon={<PlayArrowRounded />}
          onClick={() => onOpen(session)}
          sx={{ marginTop: '12px' }}
        >
          {translate.get(isOpening ? 'workout.assignment.preparing' : start)}
        </Button>
      )}
    </Box>
  )
})

function statusOf(run: WorkoutRun | undefined): TextKey {
  switch (run?.status) {
    case 'planned':
    case 'inProgress':
      return 'workout.execution.continue'
    case 'completed':
      return 'workout.guided.session_completed'
    case 'incomplete':
      return 'workout.execution.incomplete'
    default:
      return 'workout.guided.session_ready'
  }
}

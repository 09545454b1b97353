import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import DateRangeOutlined from '@mui/icons-material/DateRangeOutlined'
import EditNoteOutlined from '@mui/icons-material/EditNoteOutlined'
import Inventory2Outlined from '@mui/icons-material/Inventory2Outlined'
import LockOutlined from '@mui/icons-material/LockOutlined'
import PeopleOutlineRounded from '@mui/icons-material/PeopleOutlineRounded'
import RepeatRounded from '@mui/icons-material/RepeatRounded'
import { Box, ButtonBase } from '@mui/material'
import { memo, type ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { scheduleLabels } from '../shared/describe_schedule'
import { WorkoutTag } from '../shared/workout_tag'

interface ProgramCardProps {
  program: WorkoutProgram
  enabled: boolean
  onOpen: (program: WorkoutProgram) => void
  /** Builds a button for further actions. Has to be stable between renderings, because the card is memoized. */
  trailing: (program: WorkoutProgram) => ReactNode
}

/** A program in the list of a coach's library. */
export const ProgramCard = memo(function ProgramCard({
  program,
  enabled,
  onOpen,
  trailing,
}: ProgramCardProps) {
  const translate = useTranslate()
  const { name, scheduleType, sessionCount, sessions, assignmentCount, isArchived, isLocked, status } =
    program
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <ButtonBase disabled={!enabled} onClick={() => onOpen(program)} sx={openStyle}>
        <IconBadge icon={isLocked ? LockOutlined : CalendarMonthOutlined} size={44} radius={14} />
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
          <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
            {name}
          </WrittenText>
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', marginTop: '8px' }}>
            <WorkoutTag
              icon={RepeatRounded}
              text={translate.get(scheduleLabels[scheduleType] ?? 'workout.schedule.flexible')}
            />
            <WorkoutTag
              icon={DateRangeOutlined}
              text={translate.get('workout.program.sessions_count', { n: sessionCount ?? sessions.length })}
              sx={({ roles }) => ({
                backgroundColor: roles.primaryContainer,
                color: roles.onPrimaryContainer,
              })}
            />
            <Box className="green-scheme" sx={{ display: 'contents' }}>
              <WorkoutTag
                icon={PeopleOutlineRounded}
                text={translate.get('workout.management.recipients_short', { n: assignmentCount })}
                sx={({ roles }) => ({
                  backgroundColor: roles.primaryContainer,
                  color: roles.onPrimaryContainer,
                })}
              />
            </Box>
            {isArchived ? (
              <WorkoutTag icon={Inventory2Outlined} text={translate.get('workout.program.archived')} />
            ) : (
              status === 'inactive' && (
                <WorkoutTag icon={EditNoteOutlined} text={translate.get('workout.program.draft')} />
              )
            )}
            {isLocked && (
              <WorkoutTag
                icon={LockOutlined}
                text={translate.get('workout.management.locked')}
                sx={({ roles }) => ({ backgroundColor: roles.errorContainer, color: roles.onErrorContainer })}
              />
            )}
          </Box>
        </Box>
      </ButtonBase>
      <Box sx={{ alignSelf: 'center', marginInlineEnd: '8px' }}>{trailing(program)}</Box>
    </Box>
  )
})

const openStyle = {
  display: 'flex',
  alignItems: 'start',
  gap: '12px',
  flex: 1,
  minWidth: 0,
  padding: '16px',
  borderRadius: '20px',
} as const

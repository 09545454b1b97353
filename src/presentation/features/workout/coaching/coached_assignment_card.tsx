import { Box, ButtonBase, Typography } from '@mui/material'
import { memo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { AthleteOfCard } from '../shared/athlete_of_card'
import { WorkoutTag } from '../shared/workout_tag'

interface CoachedAssignmentCardProps {
  assignment: WorkoutAssignment
  showAthlete: boolean
  onOpen: (assignment: WorkoutAssignment) => void
}

/** An athlete's program, in a list for their coach. */
export const CoachedAssignmentCard = memo(function CoachedAssignmentCard({
  assignment,
  showAthlete,
  onOpen,
}: CoachedAssignmentCardProps) {
  const translate = useTranslate()
  const { name, status, athleteId, athleteAccountDeleted, startDate } = assignment
  const { completedSessionCount: done, executionCount: all } = assignment
  const number = (value: number) => formatNumber(value, translate.language)
  return (
    <ButtonBase
      onClick={() => onOpen(assignment)}
      sx={({ roles }) => ({
        display: 'grid',
        gridTemplateColumns: 'minmax(0, 1fr)',
        justifyContent: 'stretch',
        gap: '8px',
        width: '100%',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
        textAlign: 'left',
      })}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'start', gap: '8px' }}>
        <WrittenText
          variant="titleMedium"
          component="h3"
          sx={{ flex: '1 1 8rem', minWidth: 0, fontWeight: 600 }}
        >
          {name}
        </WrittenText>
        <WorkoutTag
          text={translate.get(assignmentStatusLabels[status])}
          maxWidth={120}
          sx={({ roles }) => ({ backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer })}
        />
      </Box>
      {showAthlete && <AthleteOfCard userId={athleteId} isDeleted={athleteAccountDeleted} />}
      {(startDate || all > 0) && (
        <Typography
          variant="bodySmall"
          component="div"
          sx={({ roles }) => ({
            display: 'flex',
            flexWrap: 'wrap',
            gap: '4px 12px',
            color: roles.onSurfaceVariant,
          })}
        >
          {startDate && (
            <span>
              {translate.get('workout.assignment.start')} {toCalendarDate(startDate, translate.language)}
            </span>
          )}
          {all > 0 && (
            <span>
              {number(done)} / {number(all)} {translate.get('workout.assignment.completed_sessions')}
            </span>
          )}
        </Typography>
      )}
    </ButtonBase>
  )
})

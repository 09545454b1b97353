import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, Divider, Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { describeSchedule } from '../shared/describe_schedule'
import { PersonRow } from '../shared/person_row'
import { WorkoutTag } from '../shared/workout_tag'

interface AssignmentOverviewProps {
  assignment: WorkoutAssignmentDetails
  onOpenAthlete: () => void
}

/** The most important facts about an assigned program, for example its athlete, dates and schedule. */
export function AssignmentOverview({ assignment, onOpenAthlete }: AssignmentOverviewProps) {
  const translate = useTranslate()
  const { name, status, athleteId, athleteAccountDeleted, isSelfAssigned, startDate, endDate } = assignment
  const write = (date: Date) => toCalendarDate(date, translate.language)
  const end =
    assignment.scheduleType === 'Rotating'
      ? `${translate.get('workout.assign.duration')}: ${translate.get('workout.execution.rotation_hint')}`
      : `${translate.get('workout.execution.suggested_end')}: ${endDate ? write(endDate) : translate.get('workout.assign.no_end_date')}`
  return (
    <AppFormCard>
      <Stack spacing="12px">
        <Box sx={{ display: 'flex', alignItems: 'start', gap: '8px' }}>
          <WrittenText variant="titleLarge" component="h2" sx={{ flex: 1, minWidth: 0, fontWeight: 700 }}>
            {name}
          </WrittenText>
          <WorkoutTag
            text={translate.get(assignmentStatusLabels[status])}
            sx={({ roles }) => ({ backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer })}
          />
        </Box>
        {isSelfAssigned ? (
          <Typography variant="labelLarge">{translate.get('workout.personal.label')}</Typography>
        ) : (
          <PersonRow
            userId={athleteId}
            isDeleted={athleteAccountDeleted}
            showWorkspace
            trailing={<ChevronRightRounded sx={mirroredIcon} />}
            onOpen={onOpenAthlete}
          />
        )}
        <Divider />
        <Box>
          <Typography variant="bodyMedium">
            {translate.get('workout.details.start_date')}: {startDate ? write(startDate) : '—'}
          </Typography>
          <Typography variant="bodyMedium">{end}</Typography>
        </Box>
        <Box>
          <WorkoutTag text={describeSchedule(translate, assignment)} maxWidth={null} />
        </Box>
      </Stack>
    </AppFormCard>
  )
}

import ArchiveOutlined from '@mui/icons-material/ArchiveOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import OpenInNewRounded from '@mui/icons-material/OpenInNewRounded'
import UnarchiveOutlined from '@mui/icons-material/UnarchiveOutlined'
import { Box, ButtonBase, CircularProgress, IconButton, Typography } from '@mui/material'
import { type MouseEvent, memo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { WorkoutTag } from '../shared/workout_tag'

interface AssignmentCardProps {
  assignment: WorkoutAssignment
  /** The assignment is being archived or restored. */
  isBusy: boolean
  onOpen: (assignment: WorkoutAssignment) => void
  onArchive: (assignment: WorkoutAssignment) => void
}

/** A program that was assigned to an athlete, in a list. */
export const AssignmentCard = memo(function AssignmentCard({
  assignment,
  isBusy,
  onOpen,
  onArchive,
}: AssignmentCardProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const { name, isSelfAssigned, isArchived, offlineReady, status, startDate } = assignment
  const showMenu = async ({ currentTarget: anchor }: MouseEvent<HTMLElement>) => {
    const act = await showPopupMenu(navigator, {
      anchor,
      label: name,
      items: [
        { value: onOpen, icon: OpenInNewRounded, label: translate.get('workout.assignment.open') },
        isArchived
          ? { value: onArchive, icon: UnarchiveOutlined, label: translate.get('workout.assignment.restore') }
          : { value: onArchive, icon: ArchiveOutlined, label: translate.get('workout.assignment.archive') },
      ],
    })
    act?.(assignment)
  }
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <ButtonBase disabled={isBusy} onClick={() => onOpen(assignment)} sx={openStyle}>
        <IconBadge icon={FitnessCenterRounded} size={48} radius={14} />
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
          <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
            {name}
          </WrittenText>
          {isSelfAssigned && (
            <Typography variant="labelMedium">{translate.get('workout.personal.label')}</Typography>
          )}
          {offlineReady && (
            <Typography variant="labelMedium">{translate.get('workout.media.session_ready')}</Typography>
          )}
          <Box sx={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: '8px', marginTop: '8px' }}>
            <WorkoutTag text={translate.get(assignmentStatusLabels[status])} />
            <Typography variant="bodySmall">
              {startDate ? toCalendarDate(startDate, translate.language) : '—'}
            </Typography>
          </Box>
        </Box>
      </ButtonBase>
      <IconButton
        aria-label={translate.get('label.menu')}
        disabled={isBusy}
        onClick={showMenu}
        sx={{ alignSelf: 'center', marginInlineEnd: '8px' }}
      >
        {isBusy ? <CircularProgress size={20} /> : <MoreVertRounded />}
      </IconButton>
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

import AssignmentIndOutlined from '@mui/icons-material/AssignmentIndOutlined'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Box, Button, IconButton } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { CoachedAssignments } from '../coaching/coached_assignments'
import type { CoachedAssignmentsCubit } from '../coaching/coached_assignments_cubit'
import { PersonRow } from '../shared/person_row'

interface AthletePageProps {
  categoryId: string
  athlete: WorkoutAthlete
  createList: () => CoachedAssignmentsCubit
  onOpen: (assignment: WorkoutAssignment) => void
  onAssign: () => void
  onOpenProfile: () => void
  onOpenOrders: () => void
}

/** One of a coach's athletes, with the programs that were assigned to them. */
export function AthletePage({
  categoryId,
  athlete,
  createList,
  onOpen,
  onAssign,
  onOpenProfile,
  onOpenOrders,
}: AthletePageProps) {
  const translate = useTranslate()
  const { athleteId, startedAt, securityFullName } = athlete
  const since =
    startedAt &&
    translate.get('workout.athletes.active_since', { date: toCalendarDate(startedAt, translate.language) })
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get('workout.athlete.details')} fixed>
        <CoachedAssignments
          isOfOneAthlete
          createList={createList}
          onOpen={onOpen}
          top={() => (
            <AppFormCard>
              <PersonRow
                userId={athleteId}
                showWorkspace
                fullName={securityFullName}
                subtitle={since ?? undefined}
                onOpen={onOpenProfile}
              />
              <Box sx={{ display: 'flex', gap: '8px', paddingTop: '12px' }}>
                <Button
                  variant="filled"
                  startIcon={<AssignmentIndOutlined />}
                  onClick={onAssign}
                  sx={{ flex: 1 }}
                >
                  {translate.get('workout.management.assign')}
                </Button>
                <IconButton
                  aria-label={translate.get('workout.order.title')}
                  onClick={onOpenOrders}
                  sx={({ roles }) => ({
                    backgroundColor: roles.secondaryContainer,
                    color: roles.onSecondaryContainer,
                  })}
                >
                  <ReceiptLongOutlined />
                </IconButton>
              </Box>
            </AppFormCard>
          )}
        />
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

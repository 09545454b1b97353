import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import { Box, IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteField } from '../athletes/athlete_field'
import { CoachedAssignments } from './coached_assignments'
import type { CoachedAssignmentsCubit } from './coached_assignments_cubit'

interface CoachedAssignmentsPageProps {
  categoryId: string
  createList: () => CoachedAssignmentsCubit
  /** Answers the athlete's id. */
  pickAthlete: () => Promise<string | undefined>
  onOpen: (assignment: WorkoutAssignment) => void
}

/** Everything that a coach has assigned in a sport. */
export function CoachedAssignmentsPage({
  categoryId,
  createList,
  pickAthlete,
  onOpen,
}: CoachedAssignmentsPageProps) {
  const translate = useTranslate()
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get('workout.management.assignments')} fixed>
        <CoachedAssignments
          createList={createList}
          onOpen={onOpen}
          top={(athleteId, choose) => (
            <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px' }}>
              <Box sx={{ flex: 1, minWidth: 0 }}>
                <AthleteField
                  athleteId={athleteId}
                  onPick={async () => {
                    const picked = await pickAthlete()
                    if (picked) choose(picked)
                  }}
                />
              </Box>
              {athleteId && (
                <IconButton
                  aria-label={translate.get('workout.order.clear_athlete')}
                  onClick={() => choose(null)}
                >
                  <PersonOffOutlined />
                </IconButton>
              )}
            </Box>
          )}
        />
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

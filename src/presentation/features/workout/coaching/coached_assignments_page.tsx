import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteFilter } from '../athletes/athlete_filter'
import { CoachedAssignments } from './coached_assignments'
import type { CoachedAssignmentsCubit } from './coached_assignments_cubit'

interface CoachedAssignmentsPageProps {
  categoryId: string
  createList: () => CoachedAssignmentsCubit
  /** Lets the coach choose an athlete, and returns the id. */
  pickAthlete: () => Promise<string | undefined>
  onOpen: (assignment: WorkoutAssignment) => void
}

/** The programs that a coach has assigned in a sport, to all athletes or to one of them. */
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
            <AthleteFilter athleteId={athleteId} pickAthlete={pickAthlete} onChanged={choose} />
          )}
        />
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import { useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAssignment } from '@/domain/workout/assignments/workout_assignment'
import { titleForRole, type UserWorkspace } from '@/domain/workspace/user_workspace'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { AssignmentCard } from './assignment_card'
import { type AssignmentShelf, type AssignmentsCubit, assignmentShelves } from './assignments_cubit'

interface AssignmentsPageProps {
  workspace: UserWorkspace
  createList: () => AssignmentsCubit
  onOpen: (assignment: WorkoutAssignment) => void
}

const emptyTitles: Readonly<Record<AssignmentShelf, TextKey>> = {
  active: 'workout.member.no_assignments',
  history: 'workout.member.history_empty',
  archived: 'workout.member.archive_empty',
}

/** The programs that were assigned to an athlete. */
export function AssignmentsPage({ workspace, createList, onOpen }: AssignmentsPageProps) {
  const translate = useTranslate()
  const list = useOwned(createList)
  const shelf = useCubitState(list, ({ query }) => query)
  const mentorRole = titleForRole(workspace, 'mentor', translate.language) || translate.get('label.coach')
  const [busyId, setBusyId] = useState<string | null>(null)
  useNotices(list)
  useLoadInFront(list.load)

  const archive = async (assignment: WorkoutAssignment) => {
    if (busyId) return
    setBusyId(assignment.id)
    await list.toggleArchived(assignment)
    setBusyId(null)
  }
  return (
    <AppScaffold title={translate.get('workout.member.assignments')} fixed>
      <PagedList
        list={list}
        keyOf={({ id }) => id}
        skeleton={<WorkoutSectionSkeleton cards={4} />}
        header={
          <AppSegmentedSwitch
            values={assignmentShelves}
            selected={shelf}
            labelOf={(value) => translate.get(`workout.member.${value}`)}
            onChanged={(value) => value !== shelf && void list.ask(value)}
          />
        }
        empty={
          <AppFeedback
            icon={FitnessCenterRounded}
            title={translate.get(emptyTitles[shelf])}
            message={
              shelf === 'active'
                ? translate.get('workout.member.no_assignments_hint', {
                    // In lower case, because it stands within a sentence.
                    mentorRole: mentorRole.toLocaleLowerCase(translate.language),
                  })
                : undefined
            }
          />
        }
      >
        {(assignment) => (
          <AssignmentCard
            assignment={assignment}
            isBusy={assignment.id === busyId}
            onOpen={onOpen}
            onArchive={archive}
          />
        )}
      </PagedList>
    </AppScaffold>
  )
}

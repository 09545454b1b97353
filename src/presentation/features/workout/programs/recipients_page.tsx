import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import PeopleOutlineRounded from '@mui/icons-material/PeopleOutlineRounded'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { ProgramRecipient } from '@/domain/workout/programs/program_recipient'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { PersonRow } from '../shared/person_row'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'

interface RecipientsPageProps {
  categoryId: string
  programName: string
  createList: () => PagedCubit<ProgramRecipient, null, number>
  onOpen: (recipient: ProgramRecipient) => void
}

/** Everybody to whom a program was assigned. */
export function RecipientsPage({ categoryId, programName, createList, onOpen }: RecipientsPageProps) {
  const translate = useTranslate()
  const list = useOwned(createList)
  useLoadInFront(list.load)
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={`${translate.get('workout.assignment.recipients_title')} ${programName}`} fixed>
        <PagedList
          list={list}
          keyOf={({ assignmentId }) => assignmentId}
          skeleton={<WorkoutSectionSkeleton cards={4} />}
          empty={
            <AppFeedback
              icon={PeopleOutlineRounded}
              title={translate.get('workout.assignment.no_recipients')}
            />
          }
        >
          {(recipient) => (
            <PersonRow
              userId={recipient.athleteId}
              showWorkspace
              subtitle={describe(translate, recipient)}
              trailing={<ChevronRightRounded sx={mirroredIcon} />}
              onOpen={() => onOpen(recipient)}
            />
          )}
        </PagedList>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

function describe(translate: Translate, { status, amount, isSelfAssigned }: ProgramRecipient): string {
  const state = translate.get(assignmentStatusLabels[status])
  if (isSelfAssigned) return `${translate.get('workout.personal.self')} • ${state}`
  const price =
    amount === null
      ? translate.get('workout.assignment.unpaid')
      : translate.get('label.amount_toman', { amount })
  return `${state} • ${price}`
}

import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type {
  RelationshipHistoryKind,
  SportsProfileActionsRepository,
  SportsRelationship,
} from '@/domain/sports_profile/sports_profile_actions'
import {
  hasProfileDetails,
  rolesOf,
  type SportsMemberDetails,
  type SportsWorkspaceProfile,
} from '@/domain/sports_profile/sports_workspace_profile'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { SportsOwnRatingAction } from '../actions/own_rating_action'
import { OwnRatingCubit } from '../actions/own_rating_cubit'
import { SportsRelationshipHistoryPage } from '../history/sports_relationship_history_page'
import { PersonCard } from '../person_card'
import { SportsProfileRouteBuilder } from '../routing/sports_profile_route_builder'
import { InfoRow, ProfileSection } from './profile_section'
import { RoleDetails } from './role_details'
import { RoleStatistics } from './role_statistics'
import { type SportsProfileCubit, shownRoleOf } from './sports_profile_cubit'
import { SupplementaryProfileCard } from './supplementary_profile_card'

interface ProfilePartsProps {
  accountId: string
  profile: SportsWorkspaceProfile
  cubit: SportsProfileCubit
  actions: SportsProfileActionsRepository
}

/** The content of a sports profile, as far as the viewer may see it. */
export function ProfileParts({ accountId, profile, cubit, actions }: ProfilePartsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const workspaces = useService(WorkspaceRouteBuilder)
  const role = useCubitState(cubit, shownRoleOf) ?? 'member'
  const { userId, categoryId, member, mentor } = profile
  const details = role === 'mentor' ? mentor : member
  const information = details?.information ?? null
  const isSelf = userId === accountId
  const isNew = isSelf && !information
  const isEmpty =
    !hasProfileDetails(profile) && !information && !profile.supplementary && !profile.supplementaryUnavailable

  const openHistory = (kind: RelationshipHistoryKind, title: TextKey) => {
    const key = { userId, categoryId, role }
    const createCubit = () =>
      new PagedCubit<SportsRelationship>({
        query: null,
        keyOf: (relationship) => relationship.userId,
        fetch: (_, cursor) => actions.getHistory(key, kind, cursor),
      })
    void navigator.push(() => (
      <SportsRelationshipHistoryPage accountId={accountId} title={title} createCubit={createCubit} />
    ))
  }
  return (
    <>
      {(isEmpty || (isNew && !hasProfileDetails(profile))) && (
        <AppFeedback
          icon={FitnessCenterRounded}
          title={translate.get(
            isNew ? 'label.sports_profile_not_created' : 'sports.profile.no_visible_details',
          )}
          message={isNew ? translate.get('label.sports_profile_not_created_description') : undefined}
        />
      )}
      {rolesOf(profile).length > 1 && (
        <AppSegmentedSwitch
          values={['member', 'mentor'] as const}
          selected={role}
          labelOf={(each) => translate.get(each === 'mentor' ? 'label.mentor' : 'workout.mentor.athlete')}
          onChanged={cubit.showRole}
        />
      )}
      {role === 'member' && member && (
        <CurrentMentor accountId={accountId} categoryId={categoryId} member={member} isSelf={isSelf} />
      )}
      {details && !isEmpty && <RoleDetails role={role} details={details} />}
      {information && (
        <RoleStatistics
          role={role}
          information={information}
          isSelf={isSelf}
          onOpenHistory={openHistory}
          onRenew={() =>
            void navigator.push(() => workspaces.buildOnboarding({ accountId, role, categoryId }))
          }
          rating={
            <SportsOwnRatingAction
              subject={`${userId}/${categoryId}/${role}`}
              createCubit={() => new OwnRatingCubit({ userId, categoryId, role }, actions)}
              onChanged={cubit.load}
            />
          }
        />
      )}
      <SupplementaryProfileCard
        details={profile.supplementary}
        isUnavailable={profile.supplementaryUnavailable}
        showsAll={isSelf || profile.relationships.student.status === 'active'}
        onRetry={cubit.load}
      />
    </>
  )
}

interface CurrentMentorProps {
  accountId: string
  categoryId: string
  member: SportsMemberDetails
  isSelf: boolean
}

/** Shows the athlete's coach. On the user's own profile, also says if there is none. */
function CurrentMentor({ accountId, categoryId, member, isSelf }: CurrentMentorProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(SportsProfileRouteBuilder)
  const { currentMentorId: userId, currentMentorName, information } = member
  if (userId !== null) {
    return (
      <ProfileSection title={translate.get('label.current_mentor')}>
        <PersonCard
          userId={userId}
          fullName={currentMentorName}
          otherwise={translate.get('label.not_available')}
          onTap={() =>
            void navigator.push(() => routes.buildProfile({ accountId, userId, categoryId, role: 'mentor' }))
          }
        />
      </ProfileSection>
    )
  }
  if (information && !(isSelf && information.canViewDetails)) return null
  return (
    <ProfileSection title={translate.get('label.coach_status')}>
      <InfoRow icon={PersonOffOutlined} title={translate.get('label.no_current_mentor')} />
    </ProfileSection>
  )
}

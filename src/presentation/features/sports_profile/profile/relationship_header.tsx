import {
  latestResolved,
  SportsWorkspaceRelationshipPolicy,
  type WorkspaceRelationships,
} from '@/domain/sports_profile/workspace_relationship'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { PrivateMessageRouteBuilder } from '@/presentation/features/chat/routing/private_message_route_builder'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { WorkspaceRelationshipActions } from '../relationship/workspace_relationship_actions'
import { type SportsProfileCubit, shownRoleOf } from './sports_profile_cubit'
import { SportsWorkspaceProfileHeader } from './sports_profile_header'

interface RelationshipHeaderProps {
  accountId: string
  userId: string
  isDeleted: boolean
  cubit: SportsProfileCubit
}

/** Shows who the user is, and the viewer's relationship to them in the role that is shown. */
export function RelationshipHeader({ accountId, userId, isDeleted, cubit }: RelationshipHeaderProps) {
  const navigator = useNavigator()
  const people = useService(UserProfileRouteBuilder)
  const messages = useService(PrivateMessageRouteBuilder)
  const { categoryId, profile, isActing } = useCubitState(cubit)
  const role = useCubitState(cubit, shownRoleOf)
  const { workspaces } = useWorkspaces(accountId)
  const isSelf = userId === accountId
  const fullName = profile?.supplementary?.fullName ?? null
  const isNews = fullName !== useProfile(userId).profile?.name

  const relationships = profile ? relationshipsWith(role, profile.relationships) : {}
  // With a membership that has ended, the viewer can see the profile but send no new request.
  const own = workspaces.filter(
    (workspace) =>
      workspace.isActive && [workspace.categoryId, workspace.rootCategoryId].includes(categoryId ?? ''),
  )
  const decision = SportsWorkspaceRelationshipPolicy.decide({
    isSelf,
    relationships,
    targetRoles: new Set(role ? [role] : []),
    viewerRoles: new Set(own.map((workspace) => workspace.role)),
  })
  const resolved = isSelf ? null : latestResolved(relationships)
  return (
    <SportsWorkspaceProfileHeader
      userId={userId}
      isDeleted={isDeleted}
      fullName={isNews ? fullName : null}
      bio={profile?.bio ?? null}
      onOpenProfile={() => void navigator.push(() => people.buildProfile({ userId }))}
      onMessage={isSelf ? undefined : () => messages.openChat({ accountId, peerId: userId })}
      actions={
        (decision.stage !== 'none' || resolved) && (
          <WorkspaceRelationshipActions
            decision={decision}
            resolved={resolved}
            isBusy={isActing}
            onSend={cubit.sendRequest}
            onAnswer={cubit.answer}
            onEnd={cubit.end}
          />
        )
      }
    />
  )
}

/** For a coach, returns the relationship in which the viewer is the athlete, and vice versa. Without a role, both. */
function relationshipsWith(
  role: WorkspaceRoleType | null,
  all: WorkspaceRelationships,
): Partial<WorkspaceRelationships> {
  if (role === null) return all
  return role === 'mentor' ? { coaching: all.coaching } : { student: all.student }
}

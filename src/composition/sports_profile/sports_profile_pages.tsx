import type { ReactNode } from 'react'
import { settleRequestsOf } from '@/application/sports_profile/settle_request_use_cases'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { forAccount } from '@/core/context/account_context'
import type { WorkspaceRequestDirection } from '@/domain/sports_profile/relationship_request'
import { SportsProfileActionsRepository } from '@/domain/sports_profile/sports_profile_actions'
import { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { firstFieldOf, sportsFieldsOf } from '@/presentation/features/sports_profile/profile/sports_fields'
import { SportsProfileCubit } from '@/presentation/features/sports_profile/profile/sports_profile_cubit'
import { SportsWorkspaceProfilePage } from '@/presentation/features/sports_profile/profile/sports_workspace_profile_page'
import { RelationshipRequestsCubit } from '@/presentation/features/sports_profile/requests/relationship_requests_cubit'
import { SportsWorkspaceRequestsPage } from '@/presentation/features/sports_profile/requests/sports_workspace_requests_page'
import type { SportsProfileRoute } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { SportsProfileSettingsCubit } from '@/presentation/features/sports_profile/settings/sports_profile_settings_cubit'
import { WorkspaceProfileSettingsPage } from '@/presentation/features/sports_profile/settings/workspace_profile_settings_page'

export function buildProfile(get: Lookup, route: SportsProfileRoute): ReactNode {
  const { accountId, userId, categoryId, role = null } = route
  const { workspaces, selected } = get(AccountWorkspaces).current(accountId)
  const own = workspaces.map(({ categoryId, name, latinName }) => ({
    categoryId,
    categoryName: name,
    latinName,
  }))
  const fields = sportsFieldsOf(route.memberships ?? (userId === accountId ? own : []), categoryId)
  const shown = { categoryId: firstFieldOf(fields, categoryId, selected), role }
  const profiles = get(WorkspaceProfileRepository)
  return (
    <SportsWorkspaceProfilePage
      accountId={accountId}
      userId={userId}
      fields={fields}
      createCubit={() =>
        new SportsProfileCubit(userId, shown, {
          profiles: forAccount(accountId, profiles),
          sports: forAccount(accountId, get(WorkspaceRepository)),
          settle: settleRequestsOf(accountId, profiles),
        })
      }
      actions={forAccount(accountId, get(SportsProfileActionsRepository))}
    />
  )
}

export function buildSettings(
  get: Lookup,
  { accountId, workspace }: { accountId: string; workspace: UserWorkspace },
): ReactNode {
  const profiles = forAccount(accountId, get(WorkspaceProfileRepository))
  const isMember = async () => {
    const memberships = get(AccountWorkspaces)
    await memberships.refresh(accountId, { force: true })
    return memberships
      .current(accountId)
      .workspaces.some(({ id, isActive }) => isActive && id === workspace.id)
  }
  return (
    <WorkspaceProfileSettingsPage
      workspace={workspace}
      createCubit={() => new SportsProfileSettingsCubit(accountId, workspace, profiles, isMember)}
    />
  )
}

export function buildRequests(
  get: Lookup,
  {
    accountId,
    direction = 'incoming',
  }: {
    accountId: string
    direction?: WorkspaceRequestDirection
  },
): ReactNode {
  const profiles = get(WorkspaceProfileRepository)
  return (
    <SportsWorkspaceRequestsPage
      accountId={accountId}
      initialDirection={direction}
      createCubit={(workspace) =>
        new RelationshipRequestsCubit({
          workspace,
          profiles: forAccount(accountId, profiles),
          settle: settleRequestsOf(accountId, profiles),
        })
      }
    />
  )
}

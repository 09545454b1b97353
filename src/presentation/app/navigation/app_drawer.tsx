import { Box, Divider } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { filter, firstValueFrom, map, race } from 'rxjs'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { EventGateService } from '@/application/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { useIsDark } from '@/core/theme/use_is_dark'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { AppNavigator, RouteOptions } from '@/platform/navigation/navigator'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { AccountManagementRouteBuilder } from '@/presentation/features/account/routing/account_management_route_builder'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'
import { showDrawerSelectionPanel } from '@/presentation/shared/drawer/drawer_selection_panel'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { AccountNavigationReadiness } from '../routing/account_navigation_readiness'
import { type AccountChoice, DrawerAccountsView } from './drawer_accounts_view'
import { DrawerControlsView } from './drawer_controls_view'
import { DrawerEntriesView } from './drawer_entries_view'
import { DrawerHeaderView } from './drawer_header_view'
import { DrawerWorkspaceView } from './drawer_workspace_view'
import { DrawerWorkspacesView, type WorkspaceWish } from './drawer_workspaces_view'

/** The side drawer: shows the account on screen, and opens the pages that have no tab. */
export function AppDrawer() {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const preferences = useService(UserPreferencesRepository)
  const accounts = useService(AuthStateManager)
  const gate = useService(EventGateService)
  const coordinator = useService(SocketAuthCoordinator)
  const readiness = useService(AccountNavigationReadiness)
  const accountRoutes = useService(AccountRouteBuilder)
  const managementRoutes = useService(AccountManagementRouteBuilder)
  const profileRoutes = useService(UserProfileRouteBuilder)
  const isDark = useIsDark(useLatest(preferences.themeModeStream, () => preferences.themeMode))
  const { currentUser } = useLatest(accounts.authStateStream, () => accounts.currentAuthState)
  if (!currentUser) return null
  const { userId } = currentUser

  const openPage = (build: () => ReactNode) => {
    close()
    void navigator.push(build)
  }

  const switchTo = async (otherId: string) => {
    await accounts.switchAccount(otherId)
    // Switching closes this drawer, like all pages of its account. So the drawer opens again once the other account is
    // ready, unless that account needs a page first, for example to recover its key.
    const needsPage = navigator.routes$.pipe(
      filter((routes) => routes.length > 0),
      map(() => false),
    )
    const isReady = await firstValueFrom(race(readiness.wait(otherId), needsPage))
    if (isReady) AppDrawer.open(navigator, translate, { standsAtOnce: true })
  }

  const showAccounts = async (card: Element) => {
    const choice = await showDrawerSelectionPanel<AccountChoice>(navigator, {
      anchor: card,
      title: translate.get('label.accounts'),
      build: () => <DrawerAccountsView {...accounts.currentAuthState} />,
    })
    if (!choice || accounts.currentUserId !== userId) return
    if (choice === 'add') openPage(() => accountRoutes.buildVerification())
    // The chosen account may have been signed out while the list was open.
    else if (accounts.accounts.some((account) => account.userId === choice.userId))
      await switchTo(choice.userId)
  }

  return (
    <Box
      sx={({ roles }) => ({
        flex: 1,
        display: 'flex',
        flexDirection: 'column',
        // Scrolls, because with a large font the cards alone can fill a small screen.
        overflow: 'auto',
        gap: '12px',
        width: 'min(312px, 100vw - 56px)',
        padding: '16px',
        paddingTop: 'calc(16px + env(safe-area-inset-top))',
        backgroundColor: roles.surface,
      })}
    >
      <DrawerControlsView
        userId={userId}
        gate={gate}
        onRetry={(accountId) => coordinator.forceReconnect(accountId)}
        isDark={isDark}
        onToggleTheme={() => preferences.setThemeMode(isDark ? 'light' : 'dark')}
      />
      <DrawerHeaderView
        account={currentUser}
        onShowAccounts={showAccounts}
        onOpenProfile={() => openPage(() => profileRoutes.buildProfile({ userId }))}
        onOpenSettings={() => openPage(() => managementRoutes.buildManagement(userId))}
      />
      <AccountPart key={userId} accountId={userId} openPage={openPage} />
    </Box>
  )
}

interface AccountPartProps {
  accountId: string
  openPage: (build: () => ReactNode) => void
}

/** The account's selected workspace, and the entries of the drawer. */
function AccountPart({ accountId, openPage }: AccountPartProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const workspaces = useService(AccountWorkspaces)
  const workspaceRoutes = useService(WorkspaceRouteBuilder)
  const sportsRoutes = useService(SportsProfileRouteBuilder)
  const { selected, openOrders } = useWorkspaces(accountId)
  useEffect(() => void workspaces.refresh(accountId), [workspaces, accountId])

  const showWorkspaces = async (card: Element) => {
    const role = await showDrawerSelectionPanel<WorkspaceWish>(navigator, {
      anchor: card,
      title: translate.get('label.workspaces'),
      build: () => <DrawerWorkspacesView accountId={accountId} />,
    })
    if (role) openPage(() => workspaceRoutes.buildOnboarding({ accountId, role }))
  }
  const openProfile = ({ categoryId, role }: UserWorkspace) =>
    openPage(() => sportsRoutes.buildProfile({ accountId, userId: accountId, categoryId, role }))
  const openSettings = (workspace: UserWorkspace) =>
    openPage(() => sportsRoutes.buildSettings({ accountId, workspace }))
  return (
    <>
      <DrawerWorkspaceView
        workspace={selected}
        onOpenProfile={selected?.categoryId.trim() ? () => openProfile(selected) : undefined}
        onOpenSettings={selected?.isActive ? () => openSettings(selected) : undefined}
        onSwitch={showWorkspaces}
      />
      <Divider />
      <Box sx={{ flex: '1 0 160px', overflow: 'auto' }}>
        <DrawerEntriesView
          // When another workspace is selected, all groups are closed again.
          key={selected?.id}
          situation={{ accountId, workspace: selected, openOrders }}
          openPage={openPage}
        />
      </Box>
    </>
  )
}

AppDrawer.open = (
  navigator: AppNavigator,
  translate: Translate,
  options: Pick<RouteOptions, 'standsAtOnce'> = {},
): void => {
  void navigator.push(() => <AppDrawer />, {
    ...options,
    kind: 'drawer',
    label: translate.get('label.menu'),
  })
}

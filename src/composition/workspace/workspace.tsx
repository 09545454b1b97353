import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { AccountWorkspacesImpl } from '@/application/workspace/account_workspaces_impl'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { ServiceClock } from '@/infrastructure/device/service_clock'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { WorkspaceRemoteDataSource } from '@/infrastructure/workspace/workspace_remote_data_source'
import { WorkspaceSelectionRepositoryImpl } from '@/infrastructure/workspace/workspace_selection_repository_impl'
import { deviceClock } from '@/platform/calendar/device_time'
import { AppNavigator } from '@/platform/navigation/navigator'
import { Preferences } from '@/platform/preferences/preferences'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { WorkspaceHome } from '@/presentation/features/workspace/home/workspace_home'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'

/** Memberships in sports: joining, choosing, renewing. */
export const workspace: Subsystem = {
  register(services) {
    const pages = services.onFirstUse(() => import('./workspace_pages'))
    services.addClass(WorkspaceRemoteDataSource, AppHttpClient, OpenChanges, ServiceClock)
    services.add(WorkspaceRepository, (get) =>
      guarded('WorkspaceRepository', get(WorkspaceRemoteDataSource), get(Guard)),
    )
    services.add(
      WorkspaceSelectionRepository,
      (get) => new WorkspaceSelectionRepositoryImpl(get(Preferences), get(Guard)),
    )
    services.add(
      AccountWorkspacesImpl,
      (get) =>
        new AccountWorkspacesImpl(get(AuthStateManager), {
          service: get(WorkspaceRepository),
          store: get(WorkspaceSelectionRepository),
          time: deviceClock,
        }),
    )
    services.add(AccountWorkspaces, (get) => get(AccountWorkspacesImpl))
    services.add(WorkspaceRouteBuilder, (get) => ({
      buildHome: ({ accountId, isActive }) => (
        <WorkspaceHome
          accountId={accountId}
          isActive={isActive}
          buildSport={(opened) =>
            get(TrainingRouteBuilder).buildHome({ accountId, workspace: opened, isActive })
          }
          onJoin={(role, categoryId) =>
            void get(AppNavigator).push(() =>
              get(WorkspaceRouteBuilder).buildOnboarding({ accountId, role, categoryId }),
            )
          }
        />
      ),
      ...pages.routes(get, 'buildOnboarding'),
    }))
  },

  start(get) {
    get(AccountHooks).loggedOut.push((accountId) => void get(AccountWorkspacesImpl).forget(accountId))
  },
}

import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import type { Subsystems } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import { DashboardRepository } from '@/domain/workout/dashboards/dashboard_repository'
import { DashboardRemoteDataSource } from '@/infrastructure/workout/dashboards/dashboard_remote_data_source'
import { DashboardRepositoryImpl } from '@/infrastructure/workout/dashboards/dashboard_repository_impl'
import { DashboardStore } from '@/infrastructure/workout/dashboards/dashboard_store'
import { deviceTime } from '@/platform/calendar/device_time'

/** What the home of a sport needs: little, because it is the first page that people see. */
export function register(services: Subsystems): void {
  services.addClass(DashboardRemoteDataSource, AppHttpClient)
  services.add(DashboardListsRepository, (get) =>
    guarded('DashboardListsRepository', get(DashboardRemoteDataSource), get(Guard)),
  )
  services.add(
    DashboardRepository,
    (get) =>
      new DashboardRepositoryImpl({
        remote: get(DashboardRemoteDataSource),
        store: get(DashboardStore),
        accounts: get(AuthStateManager),
        isActiveIn: ({ accountId, categoryId, role }) =>
          get(AccountWorkspaces)
            .current(accountId)
            .workspaces.some((one) => one.isActive && one.categoryId === categoryId && one.role === role),
        guard: get(Guard),
        now: deviceTime,
      }),
  )
}

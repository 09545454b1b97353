import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import { DashboardRepository } from '@/domain/workout/dashboards/dashboard_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { createDashboardListsRepository } from '@/infrastructure/workout/dashboards/dashboard_lists_repository'
import { DashboardRemoteDataSource } from '@/infrastructure/workout/dashboards/dashboard_remote_data_source'
import { DashboardRepositoryImpl } from '@/infrastructure/workout/dashboards/dashboard_repository_impl'
import { DashboardStore } from '@/infrastructure/workout/dashboards/dashboard_store'
import { WorkoutRunDao } from '@/infrastructure/workout/runs/workout_run_dao'
import { deviceTime } from '@/platform/calendar/device_time'

/** The numbers on the home page of a sport, which is the first page that most users see. */
export const dashboards: Subsystem = {
  register(services) {
    services.addClass(DashboardRemoteDataSource, AppHttpClient)
    services.addClass(WorkoutRunDao, AppDatabase)
    services.add(DashboardListsRepository, (get) =>
      createDashboardListsRepository(get(DashboardRemoteDataSource), get(WorkoutRunDao), get(Guard)),
    )
    services.add(
      DashboardRepository,
      (get) =>
        new DashboardRepositoryImpl({
          remote: get(DashboardRemoteDataSource),
          store: get(DashboardStore),
          runs: get(WorkoutRunDao),
          accounts: get(AuthStateManager),
          isActiveIn: ({ accountId, categoryId, role }) =>
            get(AccountWorkspaces)
              .current(accountId)
              .workspaces.some((one) => one.isActive && one.categoryId === categoryId && one.role === role),
          guard: get(Guard),
          now: deviceTime,
        }),
    )
  },

  async start(get) {
    // Reads the stored numbers now, so that the home page shows them as soon as it appears.
    const accountId = get(AuthStateManager).currentUserId
    const opened = accountId && get(AccountWorkspaces).current(accountId).selected
    if (!opened) return
    const { categoryId, role } = opened
    await get(DashboardRepository).preload({ accountId, categoryId, role })
  },
}

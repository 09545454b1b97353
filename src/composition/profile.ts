import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { GetAndSyncProfileUseCase } from '@/application/use_cases/profile/get_and_sync_profile_use_case'
import { LoadProfileOnboardingUseCase } from '@/application/use_cases/profile/load_profile_onboarding_use_case'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { WorkspaceSelectionRepository } from '@/domain/repositories/workspace_selection_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { UserProfileDao } from '@/infrastructure/data_sources/local/database/daos/user_profile_dao'
import { SearchRemoteDataSource } from '@/infrastructure/data_sources/remote/search_remote_data_source'
import { UserProfileRemoteDataSource } from '@/infrastructure/data_sources/remote/user_profile_remote_data_source'
import { UserProfileRepositoryImpl } from '@/infrastructure/repositories/user_profile_repository_impl'
import { WorkspaceSelectionRepositoryImpl } from '@/infrastructure/repositories/workspace_selection_repository_impl'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { Preferences } from '@/platform/preferences/preferences'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import type { Subsystem } from './subsystem'

const pages = lazyViews(() => import('./pages/profile_pages'))

/** How users are known to each other, and what each account and device prefers. */
export const profile: Subsystem = {
  register(services) {
    services.addClass(UserProfileDao, AppDatabase)
    services.addClass(UserProfileRemoteDataSource, AppHttpClient)
    services.addClass(SearchRemoteDataSource, AppHttpClient)
    services.add(
      UserProfileRepository,
      (get) =>
        new UserProfileRepositoryImpl(
          get(UserProfileDao),
          get(UserProfileRemoteDataSource),
          get(SearchRemoteDataSource),
          get(AuthStateManager),
          get(Guard),
        ),
    )
    services.add(
      WorkspaceSelectionRepository,
      (get) => new WorkspaceSelectionRepositoryImpl(get(Preferences), get(Guard)),
    )
    services.addClass(GetAndSyncProfileUseCase, UserProfileRepository)
    services.addClass(LoadProfileOnboardingUseCase, GetAndSyncProfileUseCase, UserSettingRepository)
    services.add(UserProfileRouteBuilder, (get) => ({
      buildOnboarding: (route) => pages(({ buildOnboarding }) => buildOnboarding(get, route)),
    }))
    services.add(SettingsRouteBuilder, (get) => ({
      buildSettings: () => pages(({ buildSettings }) => buildSettings(get)),
    }))
  },
}

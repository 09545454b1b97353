/*
 * Wires user profiles and the chosen workspace, from storage through use cases to the routes that
 * show them. Loading the onboarding runs from LoadProfileOnboardingUseCase through
 * GetAndSyncProfileUseCase to UserProfileRepository. The pages are a separate module, which the
 * route builders reach through lazyViews.
 */
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { GetAndSyncProfileUseCase } from '@/application/use_cases/profile/get_and_sync_profile_use_case'
import { LoadProfileOnboardingUseCase } from '@/application/use_cases/profile/load_profile_onboarding_use_case'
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
import { Guard } from '../errors/guard'
import { AppHttpClient } from '../network/app_http_client'
import type { Subsystem } from './subsystem'

/**
 * The import sits inside a function, so loading this file does not load the pages and what they
 * import.
 */
const pages = lazyViews(() => import('./pages/profile_pages'))

/** How users are known to each other, and what each account and device prefers. */
export const profile: Subsystem = {
  data(services) {
    // Combines the local table, the profile requests and the search requests in one repository.
    // AuthStateManager and AppDatabase come from elsewhere and must be registered before the first
    // use.
    services.registerLazySingleton(
      UserProfileRepository,
      () =>
        new UserProfileRepositoryImpl(
          new UserProfileDao(services.get(AppDatabase)),
          new UserProfileRemoteDataSource(services.get(AppHttpClient)),
          new SearchRemoteDataSource(services.get(AppHttpClient)),
          services.get(AuthStateManager),
          services.get(Guard),
        ),
    )
    // Kept in Preferences and not in AppDatabase, so clearing the database does not touch it.
    services.registerLazySingleton(
      WorkspaceSelectionRepository,
      () => new WorkspaceSelectionRepositoryImpl(services.get(Preferences), services.get(Guard)),
    )
  },

  application(services) {
    services.registerLazySingleton(
      GetAndSyncProfileUseCase,
      () => new GetAndSyncProfileUseCase(services.get(UserProfileRepository)),
    )
    // UserSettingRepository is registered by the keys subsystem in its data stage. That stage is
    // over for all subsystems before this one begins, so their order in the list plays no part.
    services.registerLazySingleton(
      LoadProfileOnboardingUseCase,
      () =>
        new LoadProfileOnboardingUseCase(
          services.get(GetAndSyncProfileUseCase),
          services.get(UserSettingRepository),
        ),
    )
  },

  presentation(services) {
    // The class serves only as the key; what callers get is a plain object with the same methods,
    // so an instanceof check would fail. Each method picks one function from the loaded module and
    // hands it the locator, which the pages use for their own lookups.
    services.registerLazySingleton(UserProfileRouteBuilder, () => ({
      buildOnboarding: (route) => pages(({ buildOnboarding }) => buildOnboarding(services, route)),
    }))
    services.registerLazySingleton(SettingsRouteBuilder, () => ({
      buildSettings: () => pages(({ buildSettings }) => buildSettings(services)),
    }))
  },
}

import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { ProfileImageFiles } from '@/application/services/profile_images/profile_image_files'
import { PublicImageLookup } from '@/application/services/profile_images/public_image_lookup'
import { ProfilePhotoJournal } from '@/application/services/profile_photos/profile_photo_journal'
import { BlockUserUseCase } from '@/application/use_cases/block/block_user_use_case'
import { GetAndSyncProfileUseCase } from '@/application/use_cases/profile/get_and_sync_profile_use_case'
import { GetProfileImageUseCase } from '@/application/use_cases/profile/get_profile_image_use_case'
import { GetWorkspaceNamesUseCase } from '@/application/use_cases/profile/get_workspace_names_use_case'
import { LoadProfileOnboardingUseCase } from '@/application/use_cases/profile/load_profile_onboarding_use_case'
import { RefreshProfilesUseCase } from '@/application/use_cases/profile/refresh_profiles_use_case'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { BlockRepository } from '@/domain/repositories/block_repository'
import { FileRepository } from '@/domain/repositories/file_repository'
import { SearchRepository } from '@/domain/repositories/search_repository'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { WorkspaceSelectionRepository } from '@/domain/repositories/workspace_selection_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { UserProfileDao } from '@/infrastructure/data_sources/local/database/daos/user_profile_dao'
import { BlockRemoteDataSource } from '@/infrastructure/data_sources/remote/block_remote_data_source'
import { SearchRemoteDataSource } from '@/infrastructure/data_sources/remote/search_remote_data_source'
import { UserProfileRemoteDataSource } from '@/infrastructure/data_sources/remote/user_profile_remote_data_source'
import { UserProfileRepositoryImpl } from '@/infrastructure/repositories/user_profile_repository_impl'
import { WorkspaceSelectionRepositoryImpl } from '@/infrastructure/repositories/workspace_selection_repository_impl'
import { PrivateFiles } from '@/platform/files/private_files'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { Preferences } from '@/platform/preferences/preferences'
import { AvatarBloc } from '@/presentation/features/profile/avatar/avatar_bloc'
import { ObservedProfiles } from '@/presentation/features/profile/observation/observed_profiles'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import type { Subsystem } from './subsystem'

const pages = lazyViews(() => import('./pages/profile_pages'))
const onboardingPages = lazyViews(() => import('./pages/onboarding_pages'))
const settingsPages = lazyViews(() => import('./pages/settings_pages'))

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
    services.add(SearchRepository, (get) =>
      guarded('SearchRepository', get(SearchRemoteDataSource), get(Guard)),
    )
    services.addClass(GetAndSyncProfileUseCase, UserProfileRepository)
    services.addClass(RefreshProfilesUseCase, UserProfileRepository)
    services.addClass(GetWorkspaceNamesUseCase, SearchRepository)
    services.addClass(ObservedProfiles, UserProfileRepository)
    services.addClass(PublicImageLookup, FileRepository)
    services.addClass(ProfileImageFiles, PrivateFiles)
    services.addClass(GetProfileImageUseCase, PublicImageLookup, FileRepository, ProfileImageFiles, Guard)
    services.addClass(AvatarBloc, GetProfileImageUseCase, NetworkAvailability)
    services.addClass(LoadProfileOnboardingUseCase, GetAndSyncProfileUseCase, UserSettingRepository)
    services.addClass(ProfilePhotoJournal, UserSettingRepository)
    services.addClass(BlockRemoteDataSource, AppHttpClient)
    services.add(BlockRepository, (get) => guarded('BlockRepository', get(BlockRemoteDataSource), get(Guard)))
    services.addClass(BlockUserUseCase, BlockRepository, DomainEventPublisher)
    services.add(UserProfileRouteBuilder, (get) => ({
      buildProfile: (profile) => pages(({ buildProfile }) => buildProfile(get, profile)),
      buildProfileInfo: () => pages(({ buildProfileInfo }) => buildProfileInfo(get)),
      buildBlockedUsers: () => pages(({ buildBlockedUsers }) => buildBlockedUsers(get)),
      buildOnboarding: (route) => onboardingPages(({ buildOnboarding }) => buildOnboarding(get, route)),
    }))
    services.add(SettingsRouteBuilder, (get) => ({
      buildSettings: () => settingsPages(({ buildSettings }) => buildSettings(get)),
    }))
  },
}

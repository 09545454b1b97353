import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { BlockUserUseCase } from '@/application/profile/block_user_use_case'
import { GetAndSyncProfileUseCase } from '@/application/profile/get_and_sync_profile_use_case'
import { GetProfileImageUseCase } from '@/application/profile/get_profile_image_use_case'
import { GetWorkspaceNamesUseCase } from '@/application/profile/get_workspace_names_use_case'
import { LoadProfileOnboardingUseCase } from '@/application/profile/load_profile_onboarding_use_case'
import { ProfileImageFiles } from '@/application/profile/photos/profile_image_files'
import { ProfilePhotoJournal } from '@/application/profile/photos/profile_photo_journal'
import { PublicImageLookup } from '@/application/profile/photos/public_image_lookup'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { SearchRepository } from '@/domain/explore/search_repository'
import { FileRepository } from '@/domain/media/file_repository'
import { BlockRepository } from '@/domain/profile/block_repository'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { SearchRemoteDataSource } from '@/infrastructure/explore/search_remote_data_source'
import { BlockRemoteDataSource } from '@/infrastructure/profile/block_remote_data_source'
import { UserProfileDao } from '@/infrastructure/profile/user_profile_dao'
import { UserProfileRemoteDataSource } from '@/infrastructure/profile/user_profile_remote_data_source'
import { UserProfileRepositoryImpl } from '@/infrastructure/profile/user_profile_repository_impl'
import { deviceClock } from '@/platform/calendar/device_time'
import { PrivateFiles } from '@/platform/files/private_files'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import { AvatarCubit } from '@/presentation/shared/profile/avatar/avatar_cubit'
import { ObservedProfiles } from '@/presentation/shared/profile/observation/observed_profiles'

const pages = lazyViews(() => import('./profile_pages'))
const onboardingPages = lazyViews(() => import('./onboarding_pages'))
const settingsPages = lazyViews(() => import('@/composition/settings/settings_pages'))

/** Profiles, photos and blocked users, and the page of the settings. */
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
    services.add(SearchRepository, (get) =>
      guarded('SearchRepository', get(SearchRemoteDataSource), get(Guard)),
    )
    services.addClass(GetAndSyncProfileUseCase, UserProfileRepository)
    services.addClass(RefreshProfilesUseCase, UserProfileRepository)
    services.addClass(GetWorkspaceNamesUseCase, SearchRepository)
    services.addClass(ObservedProfiles, UserProfileRepository)
    services.add(PublicImageLookup, (get) => new PublicImageLookup(get(FileRepository), deviceClock))
    services.addClass(ProfileImageFiles, PrivateFiles)
    services.addClass(GetProfileImageUseCase, PublicImageLookup, FileRepository, ProfileImageFiles, Guard)
    services.addClass(AvatarCubit, GetProfileImageUseCase, NetworkAvailability)
    services.addClass(LoadProfileOnboardingUseCase, GetAndSyncProfileUseCase, UserSettingRepository)
    services.addClass(ProfilePhotoJournal, UserSettingRepository)
    services.addClass(BlockRemoteDataSource, AppHttpClient)
    services.add(BlockRepository, (get) => guarded('BlockRepository', get(BlockRemoteDataSource), get(Guard)))
    services.addClass(BlockUserUseCase, BlockRepository, DomainEventPublisher)
    services.add(UserProfileRouteBuilder, (get) => ({
      ...pages.routes(get, 'buildProfile', 'buildProfileInfo', 'buildBlockedUsers'),
      ...onboardingPages.routes(get, 'buildOnboarding'),
    }))
    services.add(SettingsRouteBuilder, (get) => settingsPages.routes(get, 'buildSettings'))
  },
}

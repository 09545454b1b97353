import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { ImageProcessingService } from '@/application/abstractions/image_processing_service'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { ChatClearanceService } from '@/application/services/chat_clearance/chat_clearance_service'
import { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import { MediaPipelineReporter } from '@/application/services/media/media_pipeline_reporter'
import { ProfilePhotoJournal } from '@/application/services/profile_photos/profile_photo_journal'
import { BlockUserUseCase, GetBlockedUsersUseCase } from '@/application/use_cases/block/block_user_use_case'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { MessageFileTransfers } from '@/application/use_cases/message_files/message_file_transfers'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import {
  AddProfilePhotoUseCase,
  DeleteProfilePhotoUseCase,
} from '@/application/use_cases/profile/add_profile_photo_use_case'
import { ProfileUserNameIsAvailableUseCase } from '@/application/use_cases/profile/profile_user_name_is_available_use_case'
import { RefreshProfileUseCase } from '@/application/use_cases/profile/refresh_profile_use_case'
import { RefreshProfilesUseCase } from '@/application/use_cases/profile/refresh_profiles_use_case'
import { UpdateProfileUseCase } from '@/application/use_cases/profile/update_profile_use_case'
import { UpdateProfileUserNameUseCase } from '@/application/use_cases/profile/update_profile_user_name_use_case'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { BlockRepository } from '@/domain/repositories/block_repository'
import { FileRepository } from '@/domain/repositories/file_repository'
import { GeographyRepository } from '@/domain/repositories/geography_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserProfileInfoRemoteDataSource } from '@/infrastructure/data_sources/remote/user_profile_info_remote_data_source'
import { PrivateFiles } from '@/platform/files/private_files'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { BlockedUsersCubit } from '@/presentation/features/profile/blocked_users/blocked_users_cubit'
import { UserProfileInfoCubit } from '@/presentation/features/profile/information/user_profile_info_cubit'
import { ProfileMediaCubit } from '@/presentation/features/profile/media/profile_media_cubit'
import { ObservedProfiles } from '@/presentation/features/profile/observation/observed_profiles'
import { UserProfileCubit } from '@/presentation/features/profile/user_profile/user_profile_cubit'
import { MessageFilesCubit } from '@/presentation/shared/message_files/message_files_cubit'
import { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'

// The state holders of the profile's pages, for the account on screen.

export function createUserProfileCubit(get: Lookup, userId: string): UserProfileCubit {
  const profiles = get(UserProfileRepository)
  const time = get(SecureTimeService)
  return new UserProfileCubit(accountOf(get), userId, {
    observed: get(ObservedProfiles),
    profiles,
    refreshProfiles: get(RefreshProfilesUseCase),
    updateProfile: new UpdateProfileUseCase(profiles, time),
    updateUserName: new UpdateProfileUserNameUseCase(profiles, time),
    userNameIsAvailable: new ProfileUserNameIsAvailableUseCase(profiles),
    addPhoto: createAddProfilePhotoUseCase(get),
    deletePhoto: new DeleteProfilePhotoUseCase(profiles, new RefreshProfileUseCase(profiles)),
    files: get(PrivateFiles),
  })
}

export function createAddProfilePhotoUseCase(get: Lookup): AddProfilePhotoUseCase {
  const profiles = get(UserProfileRepository)
  return new AddProfilePhotoUseCase({
    journal: get(ProfilePhotoJournal),
    profiles,
    refreshProfile: new RefreshProfileUseCase(profiles),
    repository: get(FileRepository),
    transfers: get(FileTransferService),
    files: get(PrivateFiles),
    time: get(SecureTimeService),
    guard: get(Guard),
    processImage: (path) => get(ImageProcessingService).processImage(path),
  })
}

export function createProfileMediaCubit(get: Lookup, userId: string): ProfileMediaCubit {
  return new ProfileMediaCubit(accountOf(get), userId, createMessageFilesCubit(get), {
    messages: get(PrivateMessageRepository),
    clearance: get(ChatClearanceService),
    decryption: get(DecryptMessageListUseCase),
    sendSeen: get(SendPrivateMessageSeenUseCase),
    time: get(SecureTimeService),
  })
}

export function createMessageFilesCubit(get: Lookup, accountId = accountOf(get)): MessageFilesCubit {
  return new MessageFilesCubit(accountId, {
    messages: get(PrivateMessageRepository),
    decryption: get(DecryptMessageListUseCase),
    files: get(PrivateFiles),
    moving: get(MessageFileTransfers),
    transfers: get(FileTransferService),
    reporter: get(MediaPipelineReporter),
  })
}

export function createBlockedUsersCubit(get: Lookup): BlockedUsersCubit {
  const getBlockedUsers = new GetBlockedUsersUseCase(get(BlockRepository))
  return new BlockedUsersCubit(accountOf(get), get(BlockUserUseCase), getBlockedUsers, get(DomainEventStream))
}

export function createUserProfileInfoCubit(get: Lookup): UserProfileInfoCubit {
  const client = new UserProfileInfoRemoteDataSource(get(AppHttpClient))
  const details = guarded('UserProfileInfoRepository', client, get(Guard))
  return new UserProfileInfoCubit(accountOf(get), details, new PlaceChoiceCubit(get(GeographyRepository)))
}

/** These pages belong to an account and close with it. */
function accountOf(get: Lookup): string {
  return get(AuthStateManager).currentUserId ?? ''
}

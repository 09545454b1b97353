import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ChatClearanceService } from '@/application/chat/clearing/chat_clearance_service'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import { AddProfilePhotoUseCase } from '@/application/profile/add_profile_photo_use_case'
import { BlockUserUseCase, GetBlockedUsersUseCase } from '@/application/profile/block_user_use_case'
import { ProfilePhotoJournal } from '@/application/profile/photos/profile_photo_journal'
import { ProfileUserNameIsAvailableUseCase } from '@/application/profile/profile_user_name_is_available_use_case'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { UpdateProfileUseCase } from '@/application/profile/update_profile_use_case'
import { UpdateProfileUserNameUseCase } from '@/application/profile/update_profile_user_name_use_case'
import { forAccount } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { FileRepository } from '@/domain/media/file_repository'
import { BlockRepository } from '@/domain/profile/block_repository'
import { GeographyRepository } from '@/domain/profile/geography_repository'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { UserProfileInfoRemoteDataSource } from '@/infrastructure/profile/user_profile_info_remote_data_source'
import { PrivateFiles } from '@/platform/files/private_files'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { UserProfileInfoCubit } from '@/presentation/features/profile/information/user_profile_info_cubit'
import { ProfileMediaCubit } from '@/presentation/features/profile/media/profile_media_cubit'
import { UserProfileCubit } from '@/presentation/features/profile/user_profile/user_profile_cubit'
import { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'
import { BlockedUsersCubit } from '@/presentation/shared/profile/blocked_users_cubit'
import { ObservedProfiles } from '@/presentation/shared/profile/observation/observed_profiles'

// The state holders of the profile's pages, for the account on screen.

export function createUserProfileCubit(get: Lookup, userId: string): UserProfileCubit {
  const profiles = get(UserProfileRepository)
  const time = get(SecureTimeService)
  return new UserProfileCubit(accountOf(get), userId, {
    observed: get(ObservedProfiles),
    profiles: forAccount(accountOf(get), profiles),
    refreshProfiles: get(RefreshProfilesUseCase),
    updateProfile: new UpdateProfileUseCase(profiles, time),
    updateUserName: new UpdateProfileUserNameUseCase(profiles, time),
    userNameIsAvailable: new ProfileUserNameIsAvailableUseCase(profiles),
    addPhoto: createAddProfilePhotoUseCase(get),
    files: get(PrivateFiles),
  })
}

export function createAddProfilePhotoUseCase(get: Lookup): AddProfilePhotoUseCase {
  const profiles = get(UserProfileRepository)
  return new AddProfilePhotoUseCase({
    journal: get(ProfilePhotoJournal),
    profiles,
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
  const client = new UserProfileInfoRemoteDataSource(get(AppHttpClient), get(OpenChanges))
  const details = guarded('UserProfileInfoRepository', client, get(Guard))
  return new UserProfileInfoCubit(accountOf(get), details, new PlaceChoiceCubit(get(GeographyRepository)))
}

/**
 * Returns the account on screen. These pages close when another account takes its place, so it never changes for them.
 */
function accountOf(get: Lookup): string {
  return get(AuthStateManager).currentUserId ?? ''
}

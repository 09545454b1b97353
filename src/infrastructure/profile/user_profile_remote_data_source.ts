import { ValidationException } from '@/core/exceptions/server_exception'
import { boolean, object } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { chatService } from '@/infrastructure/http/service_addresses'
import { emptyProfileBatch, type ProfileBatchDto, readProfileBatch } from './profile_batch_dto'
import { profileImageToJson } from './profile_image_dto'
import { readUserProfile, type UserProfileDto } from './user_profile_dto'

const maxBatchSize = 50

/** The public profiles of all users, and the account's own name, user name, bio and photos. */
export class UserProfileRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Returns null if the service has no profile of the user. */
  async get(userId: string): Promise<UserProfileDto | null> {
    const request = this.http.get(chatService`public/profiles/${userId}`, { requiresAuth: false })
    return (await nullWhenMissing(request))?.read(readUserProfile) ?? null
  }

  async getBatchSnapshot(userIds: readonly string[]): Promise<ProfileBatchDto> {
    if (userIds.length === 0) return emptyProfileBatch
    if (userIds.length > maxBatchSize) throw new RangeError(`At most ${maxBatchSize} user IDs`)
    const response = await this.http.post(chatService`public/profiles/batch`, {
      ifUnanswered: 'nothingChanged',
      requiresAuth: false,
      body: { user_ids: userIds },
    })
    return response.read(readProfileBatch)
  }

  /** Null leaves the name or the bio as it is. */
  async upsertProfile(fullName: string | null, bio: string | null = null): Promise<void> {
    await this.http.put(chatService`profile`, {
      ifUnanswered: 'sendAgain',
      body: { full_name: fullName, bio },
    })
  }

  async getUserIdByUserNameRemote(userName: string): Promise<string | null> {
    const response = await nullWhenMissing(
      this.http.get(chatService`public/profiles/username/${userName}`, { requiresAuth: false }),
    )
    return response?.text || null
  }

  async userNameIsAvailable(userName: string): Promise<boolean> {
    const response = await this.http.get(chatService`profile/username/available`, {
      query: { user_name: userName },
    })
    return response.read(object((field) => field('available', boolean)))
  }

  async upsertUserName(userName: string): Promise<void> {
    await this.http.put(chatService`profile/username`, {
      ifUnanswered: 'sendAgain',
      body: { user_name: userName },
    })
  }

  async addPhoto(image: ProfileImage, cancelToken?: CancellationToken): Promise<void> {
    await this.http.post(chatService`profile/gallery`, {
      ifUnanswered: 'sendAgain',
      body: profileImageToJson(image),
      cancelToken,
    })
  }

  /** Also succeeds if the photo is gone already. */
  async deletePhoto(fileId: string, cancelToken?: CancellationToken): Promise<void> {
    const address = chatService`profile/gallery/${fileId}`
    try {
      await this.http.delete(address, { ifUnanswered: 'sendAgain', cancelToken })
    } catch (error) {
      const isGone =
        error instanceof ValidationException && error.code === 'chat.profile.gallery.file_missing'
      if (!isGone) throw error
    }
  }
}

import { filter, type Observable, Subject } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { ProfileImage, UserProfile } from '@/domain/profile/user_profile'
import {
  type ProfileEdit,
  type ProfileRefresh,
  UserProfileRepository,
} from '@/domain/profile/user_profile_repository'
import type { UserProfileRow } from '@/infrastructure/database/tables/user_profiles'
import type { SearchRemoteDataSource } from '@/infrastructure/explore/search_remote_data_source'
import type { UserProfileDao } from './user_profile_dao'
import { imagesToStoredJson, toUserProfile } from './user_profile_mapper'
import { UserProfileRefresh } from './user_profile_refresh'
import type { UserProfileRemoteDataSource } from './user_profile_remote_data_source'
import { UserProfileSources } from './user_profile_sources'

export class UserProfileRepositoryImpl extends UserProfileRepository {
  private readonly changes = new Subject<UserProfile>()
  private readonly refresh: UserProfileRefresh

  constructor(
    private readonly profiles: UserProfileDao,
    private readonly remote: UserProfileRemoteDataSource,
    search: SearchRemoteDataSource,
    accounts: Pick<AuthStateManager, 'currentUserId'>,
    private readonly guard: Guard,
  ) {
    super()
    const sources = new UserProfileSources(remote, search, profiles, (row) => this.announce(row))
    this.refresh = new UserProfileRefresh(sources, profiles, accounts, guard)
  }

  getLocal(userId: string): Promise<Result<UserProfile | null>> {
    return this.run('getLocal', async () => {
      const row = await this.profiles.getByUserId(userId)
      return row && toUserProfile(row)
    })
  }

  watchProfile(userId: string): Observable<UserProfile> {
    return this.changes.pipe(filter((profile) => profile.userId === userId))
  }

  refreshProfiles(userIds: readonly string[], refresh: ProfileRefresh): Promise<Result<void>> {
    return this.refresh.refresh(userIds, refresh)
  }

  upsert({ images, chatFetchedAt, ...profile }: UserProfile): Promise<Result<void>> {
    return this.run('upsert', async () => {
      const imageJson = imagesToStoredJson(images)
      this.announce(await this.profiles.upsertProfile({ ...profile, imageJson, fetchedAt: chatFetchedAt }))
    })
  }

  updateLocal(userId: string, updatedAt: number, edit: ProfileEdit): Promise<Result<void>> {
    return this.run('updateLocal', async () => {
      const { name = null, userName = null, bio = null } = edit
      await this.profiles.updateProfile(userId, { name, userName, bio, updatedAt })
      this.announce(await this.profiles.getByUserId(userId))
    })
  }

  markDeleted(userId: string): Promise<Result<void>> {
    return this.run('markDeleted', async () => {
      this.announce(await this.profiles.markDeleted(userId))
    })
  }

  getRemote(userId: string): Promise<Result<UserProfile | null>> {
    return this.run('getRemote', async () => {
      const [profile, stored] = await Promise.all([
        this.remote.get(userId),
        this.profiles.getByUserId(userId),
      ])
      if (stored?.is_deleted) return toUserProfile(stored)
      if (!profile) return null
      if (profile.userId !== userId) throw new Error('Unexpected profile identity.')
      if (profile.isDeleted) return this.announce(await this.profiles.markDeleted(userId))
      const images = profile.images ?? (stored ? toUserProfile(stored).images : [])
      return { ...profile, images, securityFullName: null, chatFetchedAt: null }
    })
  }

  getUserIdByUserName(userName: string): Promise<Result<string | null>> {
    return this.run('getUserIdByUserName', () => this.remote.getUserIdByUserNameRemote(userName))
  }

  userNameIsAvailable(userName: string): Promise<Result<boolean>> {
    return this.run('userNameIsAvailable', () => this.remote.userNameIsAvailable(userName))
  }

  upsertRemote({ name, bio }: Omit<ProfileEdit, 'userName'>): Promise<Result<void>> {
    return this.run('upsertRemote', () => this.remote.upsertProfile(name ?? null, bio))
  }

  upsertUserNameRemote(userName: string): Promise<Result<void>> {
    return this.run('upsertUserNameRemote', () => this.remote.upsertUserName(userName))
  }

  addPhotoToRemote(image: ProfileImage, cancelToken?: CancellationToken): Promise<Result<void>> {
    return this.run('addPhotoToRemote', async () => {
      await this.remote.addPhoto(image, cancelToken)
      this.refresh.photosChanged(AccountContext.currentId)
    })
  }

  deletePhotoFromRemote(fileId: string, cancelToken?: CancellationToken): Promise<Result<void>> {
    return this.run('deletePhotoFromRemote', async () => {
      await this.remote.deletePhoto(fileId, cancelToken)
      this.refresh.photosChanged(AccountContext.currentId)
    })
  }

  /** Tells whoever shows the user. A write that came too late has no row, and is no news. */
  private announce(row: UserProfileRow | null): UserProfile | null {
    const profile = row && toUserProfile(row)
    if (profile) this.changes.next(profile)
    return profile
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `UserProfileRepository.${operation}` })
  }
}

import { concatMap, defer, filter, type Observable, retry, share } from 'rxjs'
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
import type { SearchRemoteDataSource } from '@/infrastructure/explore/search_remote_data_source'
import type { UserProfileDao } from './user_profile_dao'
import { imagesToStoredJson, readImages, toUserProfile } from './user_profile_mapper'
import { UserProfileRefresh } from './user_profile_refresh'
import type { UserProfileRemoteDataSource } from './user_profile_remote_data_source'
import { UserProfileSources } from './user_profile_sources'

const secondTryAfter = 1_000

export class UserProfileRepositoryImpl extends UserProfileRepository {
  /** Emits the profiles that commits have changed. They are read once for all subscribers. */
  private readonly changes: Observable<UserProfile>
  private readonly refresh: UserProfileRefresh

  constructor(
    private readonly profiles: UserProfileDao,
    private readonly remote: UserProfileRemoteDataSource,
    search: SearchRemoteDataSource,
    accounts: Pick<AuthStateManager, 'currentUserId'>,
    private readonly guard: Guard,
  ) {
    super()
    const sources = new UserProfileSources(remote, search, profiles)
    this.refresh = new UserProfileRefresh(sources, profiles, accounts, guard)
    const read = (rows: ReadonlySet<number>) =>
      guard.observe(() => profiles.getInRows(rows), 'UserProfileRepository.watchProfile')
    this.changes = profiles.changedRows.pipe(
      // Tries again until the rows are read. Otherwise the screens would miss the change.
      concatMap((rows) => defer(() => read(rows)).pipe(retry({ delay: secondTryAfter }))),
      concatMap((rows) => rows.map(toUserProfile)),
      share(),
    )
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
      await this.profiles.upsertProfile({ ...profile, imageJson, fetchedAt: chatFetchedAt })
    })
  }

  updateLocal(userId: string, updatedAt: number, edit: ProfileEdit): Promise<Result<void>> {
    return this.run('updateLocal', async () => {
      const { name = null, userName = null, bio = null } = edit
      await this.profiles.updateProfile(userId, { name, userName, bio, updatedAt })
    })
  }

  markDeleted(userId: string): Promise<Result<void>> {
    return this.run('markDeleted', async () => {
      await this.profiles.markDeleted(userId)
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
      if (profile.isDeleted) {
        const deleted = await this.profiles.markDeleted(userId)
        return deleted && toUserProfile(deleted)
      }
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
    return this.change('upsertRemote', () => this.remote.upsertProfile(name ?? null, bio))
  }

  upsertUserNameRemote(userName: string): Promise<Result<void>> {
    return this.change('upsertUserNameRemote', () => this.remote.upsertUserName(userName))
  }

  addPhotoToRemote(image: ProfileImage, cancelToken?: CancellationToken): Promise<Result<void>> {
    return this.change(
      'addPhotoToRemote',
      () => this.remote.addPhoto(image, cancelToken),
      (images) => [image, ...images.filter(({ fileId }) => fileId !== image.fileId)],
    )
  }

  deletePhotoFromRemote(deletedId: string, cancelToken?: CancellationToken): Promise<Result<void>> {
    return this.change(
      'deletePhotoFromRemote',
      () => this.remote.deletePhoto(deletedId, cancelToken),
      (images) => images.filter(({ fileId }) => fileId !== deletedId),
    )
  }

  /** Marks the stored profile as outdated first, so that it is fetched again even if the answer gets lost. */
  private async change(
    operation: string,
    send: () => Promise<void>,
    editImages = (images: readonly ProfileImage[]) => images,
  ): Promise<Result<void>> {
    const userId = AccountContext.currentId
    const outdated = await this.run(operation, () => this.profiles.outdate(userId))
    if (!outdated.ok) return outdated
    const sent = await this.run(operation, send)
    this.refresh.changed(userId)
    // Marks the profile again, because an old one may have been fetched meanwhile. The change counts even if this
    // fails.
    const edit = sent.ok ? editImages : undefined
    await this.run(operation, () =>
      this.profiles.outdate(userId, edit && ((stored) => imagesToStoredJson(edit(readImages(stored))))),
    )
    return sent
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `UserProfileRepository.${operation}` })
  }
}

import type { AddProfilePhotoUseCase } from '@/application/profile/add_profile_photo_use_case'
import type { ProfileUserNameIsAvailableUseCase } from '@/application/profile/profile_user_name_is_available_use_case'
import type { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import type { UpdateProfileUseCase } from '@/application/profile/update_profile_use_case'
import type { UpdateProfileUserNameUseCase } from '@/application/profile/update_profile_user_name_use_case'
import { StorageFailure, UnansweredFailure } from '@/core/errors/failure'
import { failed, type Result, valueOr } from '@/core/errors/result'
import { CancellationToken } from '@/core/network/cancellation_token'
import type { UserProfile } from '@/domain/profile/user_profile'
import type { ProfileEdit, UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { newDraft } from '@/platform/files/drafts'
import type { PrivateFiles } from '@/platform/files/private_files'
import { Cubit } from '@/platform/state_holders/cubit'
import { equalValues } from '@/platform/state_holders/equal_values'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'
import type { ObservedProfiles } from '@/presentation/shared/profile/observation/observed_profiles'

const fresh = 300_000
const uploadBudget = 120_000

/** What its user has put into a profile. */
const written = (profile: UserProfile | null) =>
  profile && [profile.name, profile.userName, profile.bio, profile.images]

export interface ProfileState {
  /** Null until something is known of the user; when nothing loads any more, nobody knows such a user. */
  readonly profile: UserProfile | null
  readonly isLoading: boolean
  /** A change of the own profile got no answer: it may show any moment. */
  readonly isChangeOpen: boolean
  /** The photo that is in sight. */
  readonly photoIndex: number
  readonly isDeletingPhoto: boolean
  /** Photos on their way into the profile, in the order in which they were added. */
  readonly pendingPhotos: readonly Blob[]
}

interface UserProfileServices {
  readonly observed: ObservedProfiles
  /** For the account. */
  readonly profiles: Pick<UserProfileRepository, 'getLocal' | 'deletePhotoFromRemote'>
  readonly refreshProfiles: Pick<RefreshProfilesUseCase, 'call'>
  readonly updateProfile: Pick<UpdateProfileUseCase, 'call'>
  readonly updateUserName: Pick<UpdateProfileUserNameUseCase, 'call'>
  readonly userNameIsAvailable: Pick<ProfileUserNameIsAvailableUseCase, 'call'>
  readonly addPhoto: Pick<AddProfilePhotoUseCase, 'call' | 'reconcilePending'>
  readonly files: Pick<PrivateFiles, 'write'>
}

/**
 * One user's profile page. It shows what is stored and follows each change of it; what goes wrong is announced, and the
 * operations tell whether they worked.
 */
export class UserProfileCubit extends Cubit<ProfileState, Notice> {
  private readonly uploads = new Map<Blob, CancellationToken>()
  /** The same photo, tried again, is known by its name. */
  private readonly uploadKeys = new WeakMap<Blob, string>()

  constructor(
    private readonly accountId: string,
    private readonly userId: string,
    private readonly services: UserProfileServices,
  ) {
    super({
      profile: services.observed.get(userId) ?? null,
      isLoading: true,
      isChangeOpen: false,
      photoIndex: 0,
      isDeletingPhoto: false,
      pendingPhotos: [],
    })
    this.own(services.observed.watch(userId).subscribe((profile) => this.show(profile)))
    this.own(() => {
      for (const cancelToken of this.uploads.values()) cancelToken.cancel()
    })
  }

  /** Shows what is known and fetches the profile unless it is recent enough. */
  readonly load = (): Promise<void> => {
    const { accountId, services } = this
    // What earlier uploads have left behind keeps nobody waiting.
    if (this.userId === accountId) void services.addPhoto.reconcilePending(accountId, () => !this.isClosed)
    return this.refresh(fresh)
  }

  /** With a stored profile on screen a failure is no news. */
  readonly refresh = async (maxAge = 0): Promise<void> => {
    const wanted = this.begin('refresh')
    this.patch({ isLoading: true })
    const request = { userIds: [this.userId], maxAge, includeSecurityNames: false, isActive: wanted }
    const refreshed = await this.services.refreshProfiles.call(this.accountId, request)
    const stored = valueOr(await this.services.profiles.getLocal(this.userId), null)
    if (!wanted()) return
    this.show(stored)
    this.patch({ isLoading: false })
    if (!refreshed.ok && !stored) this.announce(errorNotice(refreshed.failure))
  }

  readonly update = async (edit: Pick<ProfileEdit, 'name' | 'bio'>): Promise<boolean | null> =>
    this.settle(await this.services.updateProfile.call(this.accountId, edit))

  readonly updateUserName = async (userName: string): Promise<boolean | null> =>
    this.settle(await this.services.updateUserName.call(this.accountId, userName))

  /** Null when the question could not be answered. */
  readonly userNameIsAvailable = async (userName: string): Promise<boolean | null> => {
    const isAvailable = await this.services.userNameIsAvailable.call(this.accountId, userName)
    return this.tell(isAvailable) ? valueOr(isAvailable, null) : null
  }

  readonly swipeToPhoto = (photoIndex: number): void => this.patch({ photoIndex })

  readonly deletePhoto = async (fileId: string): Promise<void> => {
    if (this.state.isDeletingPhoto) return
    this.patch({ isDeletingPhoto: true })
    const deleted = await this.services.profiles.deletePhotoFromRemote(fileId)
    this.patch({ isDeletingPhoto: false })
    this.settle(deleted)
  }

  /** Several may be on their way at once. Leaving the page ends them. */
  readonly addPhoto = async (photo: Blob, replacedFileId: string | null = null): Promise<boolean> => {
    if (this.isClosed || this.uploads.has(photo)) return false
    const cancelToken = new CancellationToken()
    this.uploads.set(photo, cancelToken)
    this.patch({ pendingPhotos: [...this.uploads.keys()] })
    const added = await this.upload(photo, replacedFileId, cancelToken)
    this.uploads.delete(photo)
    this.patch({ pendingPhotos: [...this.uploads.keys()] })
    if (added.ok) this.swipeToPhoto(0)
    return this.settle(added) === true
  }

  readonly cancelUpload = (photo: Blob): void => this.uploads.get(photo)?.cancel()

  private async upload(
    photo: Blob,
    replacedFileId: string | null,
    cancelToken: CancellationToken,
  ): Promise<Result<unknown>> {
    const { files, addPhoto } = this.services
    const path = newDraft()
    const uploadKey = this.uploadKeys.get(photo) ?? path
    this.uploadKeys.set(photo, uploadKey)
    try {
      await files.write(path, photo)
    } catch {
      return failed(new StorageFailure())
    }
    return addPhoto.call(this.accountId, {
      path,
      uploadKey,
      replacedFileId,
      budget: uploadBudget,
      cancelToken,
    })
  }

  private show(profile: UserProfile | null): void {
    if (!profile) return
    const last = Math.max(0, profile.images.length - 1)
    const isSame = () => equalValues(written(profile), written(this.state.profile))
    this.patch({
      profile,
      photoIndex: Math.min(this.state.photoIndex, last),
      isChangeOpen: this.state.isChangeOpen && isSame(),
    })
  }

  /** Whether a change was made: null when no answer came, and nobody knows. */
  private settle(outcome: Result<unknown>): boolean | null {
    const isOpen = !outcome.ok && outcome.failure instanceof UnansweredFailure
    if (isOpen) this.patch({ isChangeOpen: true })
    void this.refresh(fresh)
    return this.tell(outcome) || (isOpen ? null : false)
  }

  private tell(outcome: Result<unknown>): boolean {
    if (!outcome.ok) this.announce(errorNotice(outcome.failure))
    return outcome.ok
  }
}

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

/** Returns the parts of a profile that its user can edit. */
const written = (profile: UserProfile | null) =>
  profile && [profile.name, profile.userName, profile.bio, profile.images]

export interface ProfileState {
  /** Null until the profile is known. Stays null if there is no such user, or if the profile cannot be fetched. */
  readonly profile: UserProfile | null
  readonly isLoading: boolean
  /** A change of the user's own profile got no answer, so it may have been made and may show up any moment. */
  readonly isChangeOpen: boolean
  /** The index of the visible photo. */
  readonly photoIndex: number
  readonly isDeletingPhoto: boolean
  /** Photos that are being uploaded, in the order in which they were added. */
  readonly pendingPhotos: readonly Blob[]
}

interface UserProfileServices {
  readonly observed: ObservedProfiles
  readonly profiles: Pick<UserProfileRepository, 'getLocal' | 'deletePhotoFromRemote'>
  readonly refreshProfiles: Pick<RefreshProfilesUseCase, 'call'>
  readonly updateProfile: Pick<UpdateProfileUseCase, 'call'>
  readonly updateUserName: Pick<UpdateProfileUserNameUseCase, 'call'>
  readonly userNameIsAvailable: Pick<ProfileUserNameIsAvailableUseCase, 'call'>
  readonly addPhoto: Pick<AddProfilePhotoUseCase, 'call' | 'reconcilePending'>
  readonly files: Pick<PrivateFiles, 'write'>
}

/**
 * The profile page of a user. Shows the stored profile and follows its changes. Announces errors, and most actions also
 * return whether they worked.
 */
export class UserProfileCubit extends Cubit<ProfileState, Notice> {
  private readonly uploads = new Map<Blob, CancellationToken>()
  /** The key of each photo. A retry uses the same one, so that nothing is uploaded or added twice. */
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

  /** Fetches the profile, unless the stored one is recent enough. */
  readonly load = (): Promise<void> => {
    const { accountId, services } = this
    // Cleans up after interrupted uploads. This runs in the background, so that the profile does not wait for it.
    if (this.userId === accountId) void services.addPhoto.reconcilePending(accountId, () => !this.isClosed)
    return this.refresh(fresh)
  }

  /** Announces a failure only if there is no stored profile to show. */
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

  /** Returns null if the service could not say. */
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

  /** Uploads a photo to the profile. Several uploads can run at once; closing the page cancels them. */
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

  /** Refreshes the profile after a change. Returns whether the change was made; null if the service did not answer. */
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

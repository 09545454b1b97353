/*
 * Uploads a profile photo, lists it in the account's profile and removes photos on request. The
 * journal ties the steps together: an entry without an image stands for an unfinished upload, one
 * with an image for a photo that is whole at the file service. A retry with the same key goes on
 * from a whole entry, and reconcilePending later settles or discards what no running call owns.
 * The entry goes last, so an interruption leaves a trace to work from. Both use cases end by
 * refreshing the profile and returning the result.
 */
import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import type {
  PendingPhoto,
  ProfilePhotoJournal,
} from '@/application/services/profile_photos/profile_photo_journal'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure, ServerFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { InitiatedUpload } from '@/domain/entities/files/upload'
import type { ProfileImage, UserProfile } from '@/domain/entities/profile/user_profile'
import type { FileRepository } from '@/domain/repositories/file_repository'
import type { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { createUniqueName, type FilePath, temporaryPath } from '@/domain/value_objects/files/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { RefreshProfileUseCase } from './refresh_profile_use_case'

/**
 * In bytes, 5,242,880 in all, measured after processing. A photo of exactly this size is still
 * accepted.
 */
const longestPhoto = 5 * 1024 * 1024
const mimeType = 'image/jpeg'
const day = 86_400_000

export interface AddProfilePhotoParams {
  /** The photo as it was picked. It is used up, whatever comes of it. */
  readonly path: FilePath
  /** Names the photo: when the same one is tried again, what the first try has done is not done twice. */
  readonly uploadKey: string
  /** The photo whose place it takes. */
  readonly replacedFileId?: string | null
  /** In milliseconds, for all of it. */
  readonly budget: number
  /**
   * The use case cancels this token itself when the budget runs out, so each call needs a fresh
   * one.
   */
  readonly cancelToken: CancellationToken
}

export interface ProfilePhotoServices {
  readonly journal: ProfilePhotoJournal
  readonly profiles: UserProfileRepository
  readonly refreshProfile: RefreshProfileUseCase
  readonly repository: FileRepository
  readonly transfers: FileTransferService
  readonly files: PrivateFiles
  /**
   * Both stamps the start of an upload and judges its age, so the two times come from one clock.
   */
  readonly time: SecureTimeService
  /** A picture that every browser shows and that is no larger than it has to be. */
  readonly processImage: (path: FilePath) => Promise<Result<{ bytes: Uint8Array; blurHash: string }>>
}

/** Sends a photo to the file service and then puts it into the account's profile. */
export class AddProfilePhotoUseCase extends AccountUseCase<UserProfile, AddProfilePhotoParams> {
  constructor(private readonly services: ProfilePhotoServices) {
    super()
  }

  protected async execute(params: AddProfilePhotoParams): Promise<Result<UserProfile>> {
    const { path, uploadKey, budget, cancelToken } = params
    const { running } = this.services.journal
    // There is no await between this check and the add below, so two calls with the same key
    // cannot both get through.
    if (running.has(uploadKey)) {
      await this.deleteFiles(path)
      return failed(new ValidationFailure('errors.profile_photo_upload_pending'))
    }
    running.add(uploadKey)
    // Tells a cancel by the timer from one by the caller, so that only the former is reported as a
    // timeout. A photo that was added in spite of the deadline still counts as a success.
    let isOverdue = false
    const deadline = setTimeout(() => {
      isOverdue = true
      cancelToken.cancel()
    }, budget)
    try {
      const added = await this.add(params)
      return isOverdue && !added.ok ? failed(new NetworkFailure('errors.network.timeout')) : added
    } finally {
      clearTimeout(deadline)
      running.delete(uploadKey)
      await this.deleteFiles(path)
    }
  }

  /**
   * Finishes what an earlier run has left behind, or cleans it up. A photo that is whole but in no profile waits for
   * a day: its user may be about to try again.
   */
  reconcilePending(accountId: string, isActive: () => boolean): Promise<void> {
    return AccountContext.run(accountId, async () => {
      const { journal, profiles } = this.services
      // Entries whose key is running belong to a call in progress, and touching them would pull
      // the upload from under it.
      const pending = (await journal.list()).filter(({ uploadKey }) => !journal.running.has(uploadKey))
      if (pending.length === 0) return
      // Without the current profile nobody can tell a listed photo from an abandoned one, so
      // everything waits for the next run.
      const profile = await profiles.getRemote(accountId)
      if (!profile.ok) return
      for (const photo of pending) {
        // Asked again before each photo, because settling or discarding the one before may have
        // taken a while.
        if (!isActive()) return
        if (isListed(profile.value, photo.fileId)) await this.settle(photo)
        else if (!photo.image || this.isOld(photo)) await this.discard(photo)
      }
    })
  }

  private async add(params: AddProfilePhotoParams): Promise<Result<UserProfile>> {
    const { journal, profiles, refreshProfile } = this.services
    const accountId = AccountContext.currentId
    // Only an entry with an image can be continued. One without it is ignored here, and the photo
    // is uploaded anew.
    const earlier = (await journal.list()).find(
      ({ uploadKey, image }) => image && uploadKey === params.uploadKey,
    )
    const photo = earlier ? success(earlier) : await this.upload(params)
    if (!photo.ok) return photo

    // Of an earlier try nobody knows how far it came.
    const profile = earlier ? await profiles.getRemote(accountId) : success(null)
    if (!profile.ok) return profile
    const { image, fileId } = photo.value
    // A new upload comes with a null profile and so is always added. A resumed one is added only
    // if the profile does not list it yet, which keeps it from appearing twice.
    if (image && !isListed(profile.value, fileId)) {
      const added = await profiles.addPhotoToRemote(image, params.cancelToken)
      if (!added.ok) return added
    }
    await this.settle(photo.value)
    return requireProfile(await refreshProfile.call(accountId, { userId: accountId, isActive: () => true }))
  }

  private async upload({
    path,
    uploadKey,
    replacedFileId = null,
    cancelToken,
  }: AddProfilePhotoParams): Promise<Result<PendingPhoto>> {
    const { processImage, files, repository, time } = this.services
    const processed = await processImage(path)
    if (!processed.ok) return processed
    const { bytes, blurHash } = processed.value
    if (bytes.length > longestPhoto) return failed(new ValidationFailure('errors.file_too_large'))
    // Whoever shows the picked photo meanwhile needs the file as it was.
    const prepared = temporaryPath(path)
    await files.write(prepared, bytes)

    const request = {
      fileName: createUniqueName('photo.jpg'),
      ttlSeconds: null,
      mimeType,
      fileSize: bytes.length,
      isPublic: true,
    }
    const upload = await repository.initiateUpload(request, cancelToken)
    if (!upload.ok) return upload
    const { fileId, uploadSessionId, filePath } = upload.value
    const startedAt = time.now()
    // The image stays null until the transfer is complete. That is how discard and
    // reconcilePending recognize a partial upload.
    const photo = { uploadKey, fileId, uploadSessionId, startedAt, image: null, replacedFileId }
    const image = { fileId, filePath: filePath ?? '', totalSize: bytes.length, mimeType, blurHash }
    const sent = await this.send(prepared, upload.value, photo, image, cancelToken)
    if (!sent.ok) await this.discard(photo)
    return sent
  }

  private async send(
    path: FilePath,
    upload: InitiatedUpload,
    photo: PendingPhoto,
    image: ProfileImage,
    cancelToken: CancellationToken,
  ): Promise<Result<PendingPhoto>> {
    const { journal, transfers } = this.services
    // Other services know the photo by its path only.
    if (image.filePath === '') return failed(new ServerFailure())
    // Stored before the first byte is sent, so that a crash during the transfer leaves an entry to
    // clean up by.
    const begun = await journal.save(photo)
    if (!begun.ok) return begun
    const { fileId, uploadSessionId } = photo
    const stop = () => void transfers.cancelOperation('profile', fileId)
    cancelToken.signal.addEventListener('abort', stop, { once: true })
    const sent = await transfers.startUpload(path, upload, {
      requestSource: 'profile',
      id: fileId,
      fileId,
      uploadSessionId,
      accountId: AccountContext.currentId,
      ownerId: AccountContext.currentId,
      fileType: 'image',
      encryptionType: 'none',
      requiresAccessToken: false,
    })
    if (!sent.ok) return sent
    // A cancel can come too late to stop the transfer. Checked here, it still keeps the photo from
    // being marked as whole.
    if (cancelToken.isCancelled) return failed(new NetworkFailure('errors.network.cancelled'))
    const whole = { ...photo, image }
    const saved = await journal.save(whole)
    return saved.ok ? success(whole) : saved
  }

  /** The photo is in the profile; the one before it has served its time. */
  private async settle(photo: PendingPhoto): Promise<void> {
    const { journal, profiles } = this.services
    const { replacedFileId } = photo
    // With nothing to replace, this step counts as done. After other failures, such as a lost
    // connection, the entry stays and reconcilePending tries again.
    const removed = replacedFileId === null ? success() : await profiles.deletePhotoFromRemote(replacedFileId)
    // Refused, it has gone already.
    if (removed.ok || removed.failure instanceof ValidationFailure) await journal.delete(photo)
  }

  private async deleteFiles(path: FilePath): Promise<void> {
    await this.services.files.delete(path)
    await this.services.files.delete(temporaryPath(path))
  }

  /** Leaves nothing of a photo at the file service. */
  private async discard(photo: PendingPhoto): Promise<void> {
    const { journal, repository } = this.services
    // A photo without an upload session has nothing to abort, so it is deleted like a whole one.
    const isWhole = photo.image !== null || photo.uploadSessionId === null
    const aborted = !isWhole && (await repository.abortUpload(photo)).ok
    // Deletion is also the second try when aborting fails.
    const isGone = aborted || (await repository.delete(photo.fileId)).ok
    // If neither worked, the entry stays for another run, but after a day it is dropped so that it
    // is not retried forever.
    if (isGone || this.isOld(photo)) await journal.delete(photo)
  }

  private isOld({ startedAt }: PendingPhoto): boolean {
    // Exactly one day is not old yet: a photo started at 1,000 becomes old at 86,401,001.
    return startedAt + day < this.services.time.now()
  }
}

/** Takes a photo out of the account's profile. */
export class DeleteProfilePhotoUseCase extends AccountUseCase<UserProfile, string> {
  constructor(
    private readonly profiles: UserProfileRepository,
    private readonly refreshProfile: RefreshProfileUseCase,
  ) {
    super()
  }

  protected async execute(fileId: string): Promise<Result<UserProfile>> {
    const accountId = AccountContext.currentId
    const deleted = await this.profiles.deletePhotoFromRemote(fileId)
    // After a failed deletion the profile is not refreshed, and the caller gets the failure as it
    // is.
    if (!deleted.ok) return deleted
    return requireProfile(
      await this.refreshProfile.call(accountId, { userId: accountId, isActive: () => true }),
    )
  }
}

/**
 * A refresh can succeed without finding a profile. Callers are promised one, so null becomes a
 * failure here.
 */
function requireProfile(profile: Result<UserProfile | null>): Result<UserProfile> {
  if (!profile.ok) return profile
  return profile.value
    ? success(profile.value)
    : failed(new ValidationFailure('errors.user_profile_not_found'))
}

function isListed(profile: UserProfile | null, fileId: string): boolean {
  return profile?.images.some((image) => image.fileId === fileId) ?? false
}

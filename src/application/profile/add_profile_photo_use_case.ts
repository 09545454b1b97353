import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure, ServerFailure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import type { CancellationToken } from '@/core/network/cancellation_token'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { createUniqueName, type FilePath, temporaryPath } from '@/domain/media/file_path'
import type { FileRepository } from '@/domain/media/file_repository'
import type { InitiatedUpload } from '@/domain/media/upload'
import type { ProfileImage, UserProfile } from '@/domain/profile/user_profile'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { PendingPhoto, ProfilePhotoJournal } from './photos/profile_photo_journal'

const longestPhoto = 5 * 1024 * 1024
const mimeType = 'image/jpeg'
const day = 86_400_000

export interface AddProfilePhotoParams {
  /** The picked photo. The file is deleted at the end, even after a failure. */
  readonly path: FilePath
  /** Identifies the photo. Another attempt with the same key does not upload it again if the first one has done so. */
  readonly uploadKey: string
  /** The photo that this one replaces. */
  readonly replacedFileId?: string | null
  /** In milliseconds, for the whole operation. */
  readonly budget: number
  readonly cancelToken: CancellationToken
}

export interface ProfilePhotoServices {
  readonly journal: ProfilePhotoJournal
  readonly profiles: UserProfileRepository
  readonly repository: FileRepository
  readonly transfers: FileTransferService
  readonly files: PrivateFiles
  readonly time: SecureTimeService
  readonly guard: Guard
  /** Returns the picture in a format that every browser can show, and no larger than necessary. */
  readonly processImage: (path: FilePath) => Promise<Result<{ bytes: Uint8Array; blurHash: string }>>
}

/** Sends a photo to the file service and then puts it into the account's profile. */
export class AddProfilePhotoUseCase extends AccountUseCase<void, AddProfilePhotoParams> {
  constructor(private readonly services: ProfilePhotoServices) {
    super()
  }

  protected async execute(params: AddProfilePhotoParams): Promise<Result<void>> {
    const { path, budget, cancelToken } = params
    const { files, guard } = this.services
    let isOverdue = false
    const deadline = setTimeout(() => {
      isOverdue = true
      cancelToken.cancel()
    }, budget)
    const work = async () => {
      try {
        return await this.addOnce(params)
      } finally {
        await files.delete(path)
        await files.delete(temporaryPath(path))
      }
    }
    const added = flatResult(await guard.runAsync(work, { context: 'AddProfilePhotoUseCase' }))
    clearTimeout(deadline)
    return isOverdue && !added.ok ? failed(new NetworkFailure('errors.network.timeout')) : added
  }

  /**
   * Completes interrupted attempts, or cleans up after them. A photo that was uploaded but is not in the profile is
   * kept for a day, because the user may try again.
   */
  reconcilePending(accountId: string, isActive: () => boolean): Promise<void> {
    const { journal, profiles, guard } = this.services
    const work = async () => {
      const pending = (await journal.list()).filter(({ uploadKey }) => !journal.running.has(uploadKey))
      if (pending.length === 0) return
      const profile = await profiles.getRemote(accountId)
      if (!profile.ok) return
      for (const photo of pending) {
        if (!isActive()) return
        if (!isListed(profile.value, photo.image)) {
          if (!photo.isUploaded || this.isOld(photo)) await this.discard(photo)
        } else if (await this.removeReplaced(photo)) await journal.delete(photo)
      }
    }
    return AccountContext.run(accountId, () => guard.runBoundary(work, 'AddProfilePhotoUseCase.reconcile'))
  }

  private async addOnce(params: AddProfilePhotoParams): Promise<Result<void>> {
    const { running } = this.services.journal
    const { uploadKey } = params
    if (running.has(uploadKey)) return failed(new ValidationFailure('errors.profile_photo_upload_pending'))
    running.add(uploadKey)
    try {
      return await this.add(params)
    } finally {
      running.delete(uploadKey)
    }
  }

  private async add(params: AddProfilePhotoParams): Promise<Result<void>> {
    const { journal, profiles } = this.services
    const accountId = AccountContext.currentId
    const earlier = (await journal.list()).find(
      ({ uploadKey, isUploaded }) => isUploaded && uploadKey === params.uploadKey,
    )
    const photo = earlier ? success(earlier) : await this.upload(params)
    if (!photo.ok) return photo

    // An earlier attempt may have added the photo to the profile already.
    const profile = earlier ? await profiles.getRemote(accountId) : success(null)
    if (!profile.ok) return profile
    if (!isListed(profile.value, photo.value.image)) {
      const added = await profiles.addPhotoToRemote(photo.value.image, params.cancelToken)
      if (!added.ok) return added
    }
    // The photo is in the profile now. If the old one could not be removed, the next visit of the profile tries again.
    if (await this.removeReplaced(photo.value)) await journal.delete(photo.value)
    return success()
  }

  private async upload(params: AddProfilePhotoParams): Promise<Result<PendingPhoto>> {
    const { path, uploadKey, replacedFileId = null, cancelToken } = params
    const { processImage, files, repository, time } = this.services
    const processed = await processImage(path)
    if (!processed.ok) return processed
    const { bytes, blurHash } = processed.value
    const totalSize = bytes.length
    if (totalSize > longestPhoto) return failed(new ValidationFailure('errors.file_too_large'))
    // The result goes to another file, because the picked photo may be on screen meanwhile.
    await files.write(temporaryPath(path), bytes)

    const fileName = createUniqueName('photo.jpg')
    const upload = await repository.initiateUpload(
      { fileName, ttlSeconds: null, mimeType, fileSize: totalSize, isPublic: true },
      cancelToken,
    )
    if (!upload.ok) return upload
    const { fileId, uploadSessionId, filePath } = upload.value
    const photo: PendingPhoto = {
      uploadKey,
      image: { fileId, filePath: filePath ?? '', totalSize, mimeType, blurHash },
      uploadSessionId,
      isUploaded: false,
      startedAt: time.now(),
      replacedFileId,
    }
    const sent = await this.send(temporaryPath(path), upload.value, photo, cancelToken)
    if (!sent.ok) await this.discard(photo)
    return sent
  }

  private async send(
    path: FilePath,
    upload: InitiatedUpload,
    photo: PendingPhoto,
    cancelToken: CancellationToken,
  ): Promise<Result<PendingPhoto>> {
    const { journal, transfers } = this.services
    const { fileId, filePath } = photo.image
    // Without a path, the photo would be useless: other services know it only by its path.
    if (filePath === '') return failed(new ServerFailure())
    const begun = await journal.save(photo)
    if (!begun.ok) return begun
    const accountId = AccountContext.currentId
    const sent = await transfers.startUpload(path, upload, {
      requestSource: 'profile',
      id: fileId,
      fileId,
      uploadSessionId: photo.uploadSessionId,
      accountId,
      ownerId: accountId,
      fileType: 'image',
      encryptionType: 'none',
      requiresAccessToken: false,
      signal: cancelToken.signal,
    })
    if (!sent.ok) return sent
    if (cancelToken.isCancelled) return failed(new NetworkFailure('errors.network.cancelled'))
    const uploaded = { ...photo, isUploaded: true }
    const saved = await journal.save(uploaded)
    return saved.ok ? success(uploaded) : saved
  }

  /** Removes the old photo. Called only when the new one is in the profile. Returns whether the old one is gone. */
  private async removeReplaced({ replacedFileId }: PendingPhoto): Promise<boolean> {
    if (replacedFileId === null) return true
    return (await this.services.profiles.deletePhotoFromRemote(replacedFileId)).ok
  }

  /** Deletes the photo, or its unfinished upload, from the file service. */
  private async discard(photo: PendingPhoto): Promise<void> {
    const { journal, repository } = this.services
    const { image, uploadSessionId, isUploaded } = photo
    const upload = { fileId: image.fileId, uploadSessionId }
    const isAborted = !isUploaded && uploadSessionId !== null && (await repository.abortUpload(upload)).ok
    const isGone = isAborted || (await repository.delete(image.fileId)).ok
    if (isGone || this.isOld(photo)) await journal.delete(photo)
  }

  private isOld({ startedAt }: PendingPhoto): boolean {
    return startedAt + day < this.services.time.now()
  }
}

function isListed(profile: UserProfile | null, { fileId }: Pick<ProfileImage, 'fileId'>): boolean {
  return profile?.images.some((image) => image.fileId === fileId) ?? false
}

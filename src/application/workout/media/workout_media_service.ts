import { filter, type Observable, Subject } from 'rxjs'
import type { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import type { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import type { MediaPreparation } from '@/application/media/media_preparation'
import { isShowable, type MediaReaders } from '@/application/media/received_media'
import { AccountContext } from '@/core/context/account_context'
import { type Failure, ServerFailure, UnknownFailure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, mapResult, type Result, success } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import { type FilePath, temporaryPath, workoutFilePath } from '@/domain/media/file_path'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import type { WorkoutMediaCopyStore } from '@/domain/workout/media/workout_media_copy'
import type { WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { PrivateFiles } from '@/platform/files/private_files'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { workoutUploadFiles } from './workout_upload_files'

/** Which files a `WorkoutMediaService` manages, and how it gets access to them. */
export interface WorkoutMediaScope {
  readonly requestSource: FileRequestSource
  /** The owner of the files; null if all accounts share them. With an owner, the service has to confirm each access. */
  readonly ownerId: string | null
  /** Returns the id with which the access to an attachment is requested: see `FileAccessTokenResolver`. */
  readonly accessIdOf: (attachmentId: string) => string
}

/** An attachment as a screen shows it. */
export interface WorkoutMediaState {
  readonly attachment: WorkoutMediaAttachment
  /** In bytes; null when unknown. */
  readonly size: number | null
  /** Null until the whole file is on this device. */
  readonly localPath: FilePath | null
  /** The preview picture of a video. */
  readonly previewPath: FilePath | null
  /** Why the preview picture is missing. */
  readonly failure: Failure | null
  readonly downloading: boolean
  /** From 0 to 1. */
  readonly progress: number
}

export interface WorkoutMediaChange {
  readonly fileId: string
  /** The progress of the download, from 0 to 1; null if `inspect` has to be called again. */
  readonly progress: number | null
}

export interface WorkoutMediaServices extends MediaReaders {
  readonly copies: WorkoutMediaCopyStore
  readonly transfers: Pick<FileTransferService, 'downloadFile' | 'getFileMetadata' | 'progress'>
  readonly preparation: Pick<MediaPreparation, 'drawPicture'>
  readonly reporter: Pick<MediaPipelineReporter, 'notifyDiscarded'>
  readonly files: PrivateFiles
  readonly network: Pick<NetworkAvailability, 'isAvailable'>
  readonly guard: Guard
}

const mostDownloads = 2

/** The name of the preview picture that this device extracts from a video that was uploaded without one. */
const drawnPreviewOf = (fileId: string) => `${fileId}.preview`

/** Downloads the pictures and videos of movements, or of one measurement, and manages their copies on this device. */
export class WorkoutMediaService {
  private readonly operations = new MediaOperationGuard<string>()
  /** The progress of the running downloads, by file id. */
  private readonly running = new Map<string, number>()
  /** Previews are loaded one at a time, so that they do not slow down the downloads that users have started. */
  private readonly previews = new AsyncMutex()
  private readonly news = new Subject<WorkoutMediaChange>()

  readonly changes: Observable<WorkoutMediaChange> = this.news

  constructor(
    private readonly scope: WorkoutMediaScope,
    private readonly services: WorkoutMediaServices,
  ) {}

  /**
   * Returns an attachment that is on this device, without any request. Null for all others, and for files with an
   * owner, because the service has to confirm the permission first.
   */
  findHere(accountId: string, attachment: WorkoutMediaAttachment): Promise<Result<WorkoutMediaState | null>> {
    return this.guarded(accountId, 'findHere', async () => {
      const { fileId, thumbnailFileId } = attachment
      if (this.scope.ownerId !== null || !(await this.isHere(fileId))) return success(null)
      const path = this.pathOf(fileId)
      const hasPreview = thumbnailFileId !== null && (await this.isHere(thumbnailFileId))
      return success({
        attachment,
        size: await this.services.files.size(path),
        localPath: path,
        previewPath: hasPreview ? this.pathOf(thumbnailFileId) : null,
        failure: null,
        downloading: false,
        progress: 1,
      })
    })
  }

  /** Returns what this device has of an attachment. Also fetches the preview of a video. */
  inspect(accountId: string, attachment: WorkoutMediaAttachment): Promise<Result<WorkoutMediaState>> {
    return this.guarded(accountId, 'inspect', async () => {
      const { fileId } = attachment
      const path = this.pathOf(fileId)
      const size = await this.findSize(accountId, attachment)
      if (!size.ok) return size
      const localPath = (await this.isHere(fileId)) ? path : null
      const preview = attachment.fileType === 'video' ? await this.findPreview(accountId, attachment) : null
      return success({
        attachment,
        size: size.value,
        localPath,
        previewPath: preview?.ok ? preview.value : null,
        failure: preview?.ok === false ? preview.failure : null,
        downloading: this.running.has(fileId),
        progress: this.running.get(fileId) ?? 0,
      })
    })
  }

  /** Downloads a file, or continues an interrupted download. Also returns a success if the download is cancelled. */
  async download(accountId: string, attachment: WorkoutMediaAttachment): Promise<Result<void>> {
    const { fileId } = attachment
    if (!this.operations.isRunning(fileId) && this.running.size >= mostDownloads) {
      return failed(new ValidationFailure('workout.media.concurrent_limit'))
    }
    this.running.set(fileId, this.running.get(fileId) ?? 0)
    this.news.next({ fileId, progress: null })
    return this.operations.run(fileId, async (signal) => {
      const following = this.services.transfers.progress
        .pipe(filter(({ key }) => key.requestSource === this.scope.requestSource && key.id === fileId))
        .subscribe(({ transferredBytes, totalBytes }) => {
          if (signal.aborted) return
          const progress = Math.min(1, transferredBytes / Math.max(1, totalBytes))
          this.running.set(fileId, progress)
          this.news.next({ fileId, progress })
        })
      const done = await this.guarded(accountId, 'download', () => this.fetch(accountId, attachment, signal))
      following.unsubscribe()
      if (!signal.aborted) this.tellEnded(fileId)
      return done
    })
  }

  /** Resolves when the download no longer uses the file. */
  async cancel(fileId: string): Promise<void> {
    const cancelled = this.operations.cancel(fileId)
    this.tellEnded(fileId)
    await cancelled
  }

  /** Deletes the local copy of a file that was detached. Publishes no change, or screens would request the file. */
  remove(accountId: string, { fileId, thumbnailFileId }: WorkoutMediaAttachment): Promise<Result<void>> {
    return this.guarded(accountId, 'remove', async () => {
      this.running.delete(fileId)
      await this.operations.cancel(fileId)
      const { copies, files, reporter } = this.services
      for (const id of [fileId, thumbnailFileId ?? drawnPreviewOf(fileId)]) {
        const path = this.pathOf(id)
        const known = await copies.read(this.scope.ownerId, id)
        if (known) await copies.save(this.scope.ownerId, id, { ...known, complete: false })
        reporter.notifyDiscarded(path)
        for (const one of [path, temporaryPath(path)]) await files.delete(one)
      }
      return success()
    })
  }

  /** Keeps the files of a finished upload, so that users need not download what they have sent. */
  async keep(accountId: string, upload: WorkoutMediaUpload): Promise<void> {
    const { output, preview } = workoutUploadFiles(accountId, upload)
    await this.take(output, upload.payload)
    if (upload.thumbnail) await this.take(preview, upload.thumbnail)
  }

  /** Cancels all running downloads. */
  dispose(): void {
    for (const fileId of [...this.running.keys()]) void this.cancel(fileId)
  }

  private tellEnded(fileId: string): void {
    this.running.delete(fileId)
    this.news.next({ fileId, progress: null })
  }

  private async take(file: FilePath, { fileId, size }: { fileId: string; size: number }): Promise<void> {
    const { files, copies } = this.services
    // An earlier attempt may have moved the file already.
    if (!(await files.exists(file))) return
    await files.rename(file, this.pathOf(fileId))
    await copies.save(this.scope.ownerId, fileId, { size, version: '', complete: true })
    this.news.next({ fileId, progress: null })
  }

  private async isHere(fileId: string): Promise<boolean> {
    const { copies, files } = this.services
    const copy = await copies.read(this.scope.ownerId, fileId)
    const path = this.pathOf(fileId)
    return !!copy?.complete && (await files.exists(path)) && (await files.size(path)) === copy.size
  }

  /** Returns null if the size is unknown and there is no network. */
  private async findSize(
    accountId: string,
    attachment: WorkoutMediaAttachment,
  ): Promise<Result<number | null>> {
    const { copies, network, transfers } = this.services
    const { ownerId } = this.scope
    const { fileId } = attachment
    // For files with an owner, the service is always asked, because the permission may have ended since the download.
    const isAsked = ownerId !== null
    if (isAsked && !network.isAvailable) {
      return failed(new ServerFailure('workout.measurements.media.offline'))
    }
    const known = await copies.read(ownerId, fileId)
    if (!isAsked && (known || !network.isAvailable)) return success(known?.size ?? null)
    const found = await transfers.getFileMetadata(this.operationOf(accountId, attachment))
    if (!found.ok) return found
    const { size, eTag: version } = found.value
    await copies.saveIfAbsent(ownerId, fileId, { size, version, complete: false })
    return success(size)
  }

  private async fetch(
    accountId: string,
    attachment: WorkoutMediaAttachment,
    signal?: AbortSignal,
  ): Promise<Result<void>> {
    const { copies, transfers } = this.services
    const { ownerId } = this.scope
    const { fileId } = attachment
    if (await this.isHere(fileId)) return success()
    let copy = { size: 0, version: '', complete: true }
    const operation = { ...this.operationOf(accountId, attachment), signal }
    const done = await transfers.downloadFile(this.pathOf(fileId), operation, {
      canContinue: async ({ size, eTag: version }) => {
        const known = await copies.read(ownerId, fileId)
        copy = { size, version, complete: true }
        await copies.save(ownerId, fileId, { ...copy, complete: false })
        return version !== '' && known?.version === version && known.size === size
      },
      isSound: (file) => isShowable(this.services, attachment.fileType, file, null),
    })
    if (done.ok && !signal?.aborted) await copies.save(ownerId, fileId, copy)
    return done
  }

  /** Returns the preview that was uploaded with the video. If there is none, extracts one from the downloaded video. */
  private findPreview(accountId: string, video: WorkoutMediaAttachment): Promise<Result<FilePath | null>> {
    return this.previews.synchronized(() =>
      this.guarded(accountId, 'preview', async () => {
        const { files, network, preparation } = this.services
        if (video.thumbnailFileId) {
          const path = this.pathOf(video.thumbnailFileId)
          if (await this.isHere(video.thumbnailFileId)) return success(path)
          if (!network.isAvailable) return success(null)
          const picture = { ...video, fileId: video.thumbnailFileId, fileType: 'image' } as const
          return mapResult(await this.fetch(accountId, picture), () => path)
        }
        const path = this.pathOf(drawnPreviewOf(video.fileId))
        if (await files.exists(path)) return success(path)
        if (!(await this.isHere(video.fileId))) return success(null)
        await files.write(path, await preparation.drawPicture(this.pathOf(video.fileId), 0, null))
        return success(path)
      }),
    )
  }

  private operationOf(
    accountId: string,
    { id, fileId, fileType }: WorkoutMediaAttachment,
  ): FileOperationMetadata {
    return {
      accountId,
      ownerId: accountId,
      requestSource: this.scope.requestSource,
      id: fileId,
      accessAttachmentId: this.scope.accessIdOf(id),
      fileId,
      uploadSessionId: null,
      fileType,
      encryptionType: 'aes256',
      requiresAccessToken: true,
    }
  }

  private pathOf(fileId: string): FilePath {
    const path = workoutFilePath(this.scope.ownerId, fileId)
    if (path === null) throw new Error('The file has a name that is none.')
    return path
  }

  private async guarded<T>(
    accountId: string,
    name: string,
    work: () => Promise<Result<T>>,
  ): Promise<Result<T>> {
    const { guard } = this.services
    const result = flatResult(
      await AccountContext.run(accountId, () =>
        guard.runAsync(work, { context: `WorkoutMediaService.${name}` }),
      ),
    )
    return !result.ok && result.failure instanceof UnknownFailure
      ? failed(new ServerFailure('workout.media.download_failed'))
      : result
  }
}

import { filter } from 'rxjs'
import type { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import type { ImageProcessingService } from '@/application/media/image_processing_service'
import type { MediaPreparation } from '@/application/media/media_preparation'
import { steadyProgress } from '@/application/media/steady_progress'
import { type Result, success } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'
import type { UploadReference } from '@/domain/media/file_repository'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import type { WorkoutMediaPayload, WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import type { PrivateFiles } from '@/platform/files/private_files'
import { within } from '@/platform/promises/within'
import { workoutUploadFiles } from './workout_upload_files'

export interface WorkoutUploadRunServices {
  readonly files: PrivateFiles
  readonly preparation: MediaPreparation
  readonly images: () => ImageProcessingService
  readonly transfers: Pick<FileTransferService, 'sendFile' | 'progress'>
}

/** Stores the steps of an upload, and reports them to the screens. */
export interface WorkoutUploadJournal<Upload> {
  readonly requestSource: FileRequestSource
  save(upload: Upload): Promise<void>
  /** `progress` is from 0 to 1, or null if it is unknown. */
  report(upload: Upload, progress: number | null): void
}

/** In milliseconds: the timeout for drawing a preview. A decoder that hangs reports no error by itself. */
const longestDrawing = 45_000

/** One attempt to upload a picked file. It begins with the first step that is not stored as done. */
export class WorkoutUploadRun<Upload extends WorkoutMediaUpload> {
  private readonly paths

  constructor(
    private readonly accountId: string,
    /** The upload as it is stored. */
    public upload: Upload,
    private readonly journal: WorkoutUploadJournal<Upload>,
    private readonly signal: AbortSignal,
    private readonly services: WorkoutUploadRunServices,
  ) {
    this.paths = workoutUploadFiles(accountId, upload)
  }

  /** Prepares and uploads the file and its preview. Ends early if the upload is paused, which counts as a success. */
  async send(): Promise<Result<void>> {
    for (const step of [this.prepare, this.drawPreview, this.sendPreview, this.sendFile]) {
      const done = this.signal.aborted ? success() : await step()
      if (!done.ok) return done
    }
    return success()
  }

  async enter(phase: WorkoutMediaUpload['phase'], error: WorkoutMediaUpload['error'] = null): Promise<void> {
    await this.note({ phase, error })
    this.journal.report(this.upload, null)
  }

  /** Makes the next attempt check the uploaded files: if they are not attached soon, the service deletes them. */
  doubtUploaded(): Promise<void> {
    return this.note({ uploaded: false, thumbnailUploaded: false })
  }

  private async note(change: Partial<WorkoutMediaUpload>): Promise<void> {
    this.upload = { ...this.upload, ...change }
    await this.journal.save(this.upload)
  }

  private readonly prepare = async (): Promise<Result<void>> => {
    const { payload, processed } = this.upload
    if (processed) return success()
    await this.enter('processing')
    const { preparation } = this.services
    const accept = async (change: Partial<WorkoutMediaPayload>) => {
      await this.note({ processed: true, payload: { ...payload, ...change } })
      return success()
    }
    if (payload.fileType === 'image') {
      return preparation.prepareImage(this.paths, (image) => accept({ ...image, mimeType: 'image/jpeg' }))
    }
    return preparation.prepareVideo(
      {
        ...this.paths,
        start: 0,
        end: null,
        signal: this.signal,
        onProgress: steadyProgress((fraction) => this.tell(fraction)),
      },
      ({ width, height, size }) => accept({ width, height, size, mimeType: 'video/mp4' }),
    )
  }

  private readonly drawPreview = async (): Promise<Result<void>> => {
    const { payload, thumbnail, thumbnailUploaded } = this.upload
    const { files, preparation, images } = this.services
    const { preview, previewName, output } = this.paths
    if (payload.fileType === 'image' || thumbnailUploaded) return success()
    if (thumbnail && (await files.exists(preview))) return success()
    await this.enter('preparing')
    const picture = await within(longestDrawing, preparation.drawPicture(output, 0, null))
    const blurHash = await images().encodeBlurHash(picture)
    await files.write(preview, picture)
    await this.note({
      payload: { ...payload, blurHash },
      thumbnail: {
        fileType: 'image',
        originalUniqueName: previewName,
        displayName: previewName,
        mimeType: 'image/jpeg',
        fileId: thumbnail?.fileId ?? '',
        uploadSessionId: thumbnail?.uploadSessionId ?? null,
        size: picture.size,
        width: 0,
        height: 0,
        blurHash: '',
      },
    })
    return success()
  }

  private readonly sendPreview = async (): Promise<Result<void>> => {
    const { thumbnail, thumbnailUploaded } = this.upload
    if (!thumbnail || thumbnailUploaded) return success()
    await this.enter('preparing')
    const sent = await this.transfer(this.paths.preview, thumbnail, (upload) =>
      this.note({ thumbnail: { ...thumbnail, ...upload } }),
    )
    // A cancelled transfer is a success too.
    if (sent.ok && !this.signal.aborted) await this.note({ thumbnailUploaded: true })
    return sent
  }

  private readonly sendFile = async (): Promise<Result<void>> => {
    const { payload, uploaded } = this.upload
    if (uploaded) return success()
    await this.enter('uploading')
    const following = this.services.transfers.progress
      .pipe(filter(({ key }) => key.id === payload.originalUniqueName))
      .subscribe(({ transferredBytes, totalBytes }) => this.tell(transferredBytes / Math.max(1, totalBytes)))
    const sent = await this.transfer(this.paths.output, payload, (upload) =>
      this.note({ payload: { ...payload, ...upload } }),
    )
    following.unsubscribe()
    if (sent.ok && !this.signal.aborted) await this.note({ uploaded: true })
    return sent
  }

  private transfer(
    path: FilePath,
    { originalUniqueName, fileType, mimeType, size, fileId, uploadSessionId }: WorkoutMediaPayload,
    note: (upload: UploadReference) => Promise<void>,
  ): Promise<Result<void>> {
    const { accountId, signal } = this
    return this.services.transfers.sendFile(
      path,
      {
        accountId,
        ownerId: accountId,
        requestSource: this.journal.requestSource,
        id: originalUniqueName,
        fileId,
        uploadSessionId,
        fileType,
        encryptionType: 'aes256',
        requiresAccessToken: false,
        signal,
      },
      {
        fileName: originalUniqueName,
        ttlSeconds: null,
        mimeType,
        fileSize: size,
        isPublic: false,
        encryptionType: 'AES256',
      },
      async (upload) => {
        await note(upload)
        return success()
      },
    )
  }

  private tell(progress: number): void {
    if (!this.signal.aborted) this.journal.report(this.upload, Math.min(1, progress))
  }
}

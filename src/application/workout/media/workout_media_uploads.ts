import { TimeoutError } from 'rxjs'
import type { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { AccountContext } from '@/core/context/account_context'
import {
  type Failure,
  FileTooLargeFailure,
  ServerFailure,
  UnknownFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { largestUpload } from '@/domain/media/file_limits'
import { createUniqueName } from '@/domain/media/file_path'
import type { WorkoutMediaPayload, WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import { workoutUploadFiles } from './workout_upload_files'
import {
  type WorkoutUploadJournal,
  WorkoutUploadRun,
  type WorkoutUploadRunServices,
} from './workout_upload_run'

export interface PickedWorkoutMedia {
  readonly file: File
  readonly fileType: WorkoutMediaPayload['fileType']
}

export interface NewWorkoutUpload<Upload> {
  readonly picked: PickedWorkoutMedia
  /** Adds the fields that only this kind of upload has, such as the id of the movement. */
  readonly describe: (upload: WorkoutMediaUpload) => Upload
}

/** The movement or measurement for which a file is uploaded, with the operations that differ between the two. */
export interface WorkoutUploadTarget<Upload extends WorkoutMediaUpload, Attached>
  extends WorkoutUploadJournal<Upload> {
  /** Identifies the target, which has one upload at a time. */
  readonly key: string
  read(): Promise<Upload | null>
  /** Checks that the target still exists. Otherwise, the file would be prepared and sent for nothing. */
  look?(): Promise<Result<unknown>>
  /** Returns false if the target already has another upload. */
  create(upload: Upload): Promise<boolean>
  remove(): Promise<void>
  attach(upload: Upload): Promise<Result<Attached>>
  /** Keeps the uploaded files on this device. Otherwise, they would have to be downloaded again. */
  keep(upload: Upload): Promise<void>
  /** Makes the service delete a file that was uploaded but not attached. */
  discard(upload: Upload, fileId: string): Promise<Result<void>>
  /** Called when the file is attached. `attached` is null if an earlier attempt did so, but its answer was lost. */
  tellAttached(attached: Attached | null): void
}

interface Services extends WorkoutUploadRunServices {
  readonly operations: MediaOperationGuard<string>
  readonly guard: Guard
}

/** Uploads files and attaches them to movements and measurements. Uploads stay stored until attached or discarded. */
export class WorkoutMediaUploads {
  constructor(private readonly services: Services) {}

  /** Continues the stored upload, or begins one with the picked file. A paused upload also returns a success. */
  async upload<Upload extends WorkoutMediaUpload, Attached>(
    accountId: string,
    target: WorkoutUploadTarget<Upload, Attached>,
    first: NewWorkoutUpload<Upload> | null,
  ): Promise<Result<void>> {
    return this.run(accountId, target.key, 'upload', async (signal) => {
      const begun = await this.begin(accountId, target, first)
      if (!begun.ok) return begun
      const run = new WorkoutUploadRun(accountId, begun.value, target, signal, this.services)
      const attached = await this.guarded('upload', () => this.sendAndAttach(run, target, signal))
      if (attached.ok && attached.value) {
        await this.services.guard.runBoundary(() => target.keep(run.upload), 'WorkoutMediaUploads.keep')
        await this.forget(accountId, target, run.upload)
        target.tellAttached(attached.value.attached)
        return success()
      }
      if (signal.aborted) await run.enter('paused', 'workout.media.paused')
      else if (!attached.ok) await run.enter('failed', attached.failure.messageKey)
      return attached.ok ? success() : attached
    })
  }

  /** Resolves when the upload has stopped. */
  pause(accountId: string, key: string): Promise<void> {
    return this.services.operations.cancel(operationOf(accountId, key))
  }

  /** Returns the stored upload. An interrupted one counts as paused. */
  async find<Upload extends WorkoutMediaUpload>(
    accountId: string,
    { key, read }: Pick<WorkoutUploadTarget<Upload, unknown>, 'key' | 'read'>,
  ): Promise<Upload | null> {
    const upload = await read()
    const isHeld = upload?.phase === 'failed' || this.isRunning(accountId, key)
    return upload && !isHeld ? { ...upload, phase: 'paused' } : upload
  }

  isRunning(accountId: string, key: string): boolean {
    return this.services.operations.isRunning(operationOf(accountId, key))
  }

  /** Deletes an upload, here and at the service. Fails while the upload is running. */
  discard<Upload extends WorkoutMediaUpload>(
    accountId: string,
    target: WorkoutUploadTarget<Upload, unknown>,
  ): Promise<Result<void>> {
    return this.run(accountId, target.key, 'discard', async () => {
      const upload = await target.read()
      if (!upload) return success()
      for (const fileId of [upload.payload.fileId, upload.thumbnail?.fileId]) {
        const discarded = fileId ? await target.discard(upload, fileId) : success()
        if (!discarded.ok && !isAttached(discarded.failure)) return discarded
      }
      await this.forget(accountId, target, upload)
      return success()
    })
  }

  private async run(
    accountId: string,
    key: string,
    name: string,
    work: (signal: AbortSignal) => Promise<Result<void>>,
  ): Promise<Result<void>> {
    if (this.isRunning(accountId, key)) return failed(pending())
    return this.services.operations.run(operationOf(accountId, key), (signal) =>
      AccountContext.run(accountId, () => this.guarded(name, () => work(signal))),
    )
  }

  private async guarded<T>(name: string, work: () => Promise<Result<T>>): Promise<Result<T>> {
    let isOverdue = false
    const result = flatResult(
      await this.services.guard.runAsync(
        () =>
          work().catch((error) => {
            isOverdue = error instanceof TimeoutError
            throw error
          }),
        { context: `WorkoutMediaUploads.${name}` },
      ),
    )
    if (isOverdue) return failed(new ServerFailure('workout.media.preparation_timeout'))
    return !result.ok && result.failure instanceof UnknownFailure
      ? failed(new ServerFailure('workout.media.upload_failed'))
      : result
  }

  private async begin<Upload extends WorkoutMediaUpload>(
    accountId: string,
    target: WorkoutUploadTarget<Upload, unknown>,
    first: NewWorkoutUpload<Upload> | null,
  ): Promise<Result<Upload>> {
    const { files } = this.services
    const stored = await target.read()
    if (stored) {
      const isHere = stored.processed || (await files.exists(workoutUploadFiles(accountId, stored).source))
      if (isHere) return success(stored)
      // The application ended while the file was being copied.
      await this.forget(accountId, target, stored)
    }
    if (!first) return failed(new ValidationFailure('errors.media_source_missing'))
    const refusal = refusalOf(first.picked)
    if (refusal) return failed(refusal)
    const upload = first.describe(newUpload(first.picked))
    const { source } = workoutUploadFiles(accountId, upload)
    // The upload is stored first. Otherwise, a crash could leave a copied file behind that belongs to no upload.
    if (!(await target.create(upload))) return failed(pending())
    try {
      await files.write(source, first.picked.file)
    } catch (error) {
      await target.remove()
      throw error
    }
    return success(upload)
  }

  /** Returns null if the upload was paused before the file could be attached. */
  private async sendAndAttach<Upload extends WorkoutMediaUpload, Attached>(
    run: WorkoutUploadRun<Upload>,
    target: WorkoutUploadTarget<Upload, Attached>,
    signal: AbortSignal,
  ): Promise<Result<{ attached: Attached | null } | null>> {
    const found = await target.look?.()
    if (found?.ok === false) return found
    const sent = await run.send()
    if (!sent.ok) return sent
    if (signal.aborted) return success(null)
    await run.enter('attaching')
    const attached = await target.attach(run.upload)
    if (attached.ok) return success({ attached: attached.value })
    if (isAttached(attached.failure)) return success({ attached: null })
    if (attached.failure instanceof ValidationFailure) await run.doubtUploaded()
    return attached
  }

  private async forget<Upload extends WorkoutMediaUpload>(
    accountId: string,
    target: WorkoutUploadTarget<Upload, unknown>,
    upload: Upload,
  ): Promise<void> {
    await target.remove()
    const { source, output, preview } = workoutUploadFiles(accountId, upload)
    await this.services.guard.runBoundary(async () => {
      for (const path of [source, output, preview]) await this.services.files.delete(path)
    }, 'WorkoutMediaUploads.forget')
  }
}

const operationOf = (accountId: string, key: string) => `${accountId}/${key}`

const isAttached = ({ messageKey }: Failure) => messageKey === 'workout.movement.already_attached'
const pending = () => new ValidationFailure('workout.media.upload_pending')

function refusalOf({ file, fileType }: PickedWorkoutMedia): Failure | null {
  if (file.size === 0) return new ValidationFailure('errors.file_empty')
  // The type is empty for formats that the browser does not know.
  if (file.type && !file.type.startsWith(`${fileType}/`)) {
    return new ValidationFailure('workout.movement.file_type_mismatch')
  }
  // For a video, only the size after its conversion counts.
  return fileType === 'image' && file.size > largestUpload ? new FileTooLargeFailure() : null
}

function newUpload({ file, fileType }: PickedWorkoutMedia): WorkoutMediaUpload {
  const originalUniqueName = createUniqueName(fileType === 'image' ? 'image.jpg' : 'video.mp4')
  return {
    payload: {
      fileType,
      originalUniqueName,
      displayName: file.name,
      mimeType: file.type,
      fileId: '',
      uploadSessionId: null,
      size: 0,
      width: 0,
      height: 0,
      blurHash: '',
    },
    source: `picked-${originalUniqueName}`,
    phase: 'preparing',
    error: null,
    processed: false,
    uploaded: false,
    thumbnail: null,
    thumbnailUploaded: false,
  }
}

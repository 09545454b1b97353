import type { Observable } from 'rxjs'
import type { PickedWorkoutMedia } from '@/application/workout/media/workout_media_uploads'
import { workoutUploadFiles } from '@/application/workout/media/workout_upload_files'
import type { Result } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'
import type { WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

/** An upload, as screens show it. */
export interface ShownUpload extends Pick<WorkoutMediaUpload, 'phase'> {
  readonly fileType: 'image' | 'video'
  readonly name: string
  /** From 0 to 1; null while it is not known. */
  readonly progress: number | null
  /** In bytes; 0 until the file is prepared. */
  readonly size: number
  readonly blurHash: string
  readonly picture: FilePath | null
}

/** The movement or the measurement to which the file will be attached. */
export interface UploadTarget {
  readonly accountId: string
  /** Emits the changes of the upload; null when it has ended, for example because the file is attached. */
  readonly changes: Observable<{ upload: WorkoutMediaUpload | null; progress: number | null }>
  find(): Promise<WorkoutMediaUpload | null>
  begin(picked: PickedWorkoutMedia): Promise<Result<void>>
  resume(): Promise<Result<void>>
  pause(): Promise<void>
  discard(): Promise<Result<void>>
  /** The upload pauses when the view is unmounted. */
  readonly endsWithView?: boolean
}

export const isHalted = ({ phase }: ShownUpload): boolean => phase === 'paused' || phase === 'failed'

/** The upload of a file for a movement or a measurement; null if there is none. There is only one at a time. */
export class MediaUploadCubit extends Cubit<ShownUpload | null, Notice> {
  private last: Promise<unknown> = Promise.resolve()

  constructor(private readonly target: UploadTarget) {
    super(null)
    this.own(
      target.changes.subscribe(({ upload, progress }) => {
        // The answer of a running `look` would be older, so it is ignored.
        this.begin('look')
        this.show(upload, progress)
      }),
    )
    if (target.endsWithView) this.own(() => void target.pause())
  }

  /** Finds an upload that was begun earlier. */
  readonly look = async (): Promise<void> => {
    const wanted = this.begin('look')
    const upload = await this.target.find()
    if (wanted()) this.show(upload, null)
  }

  /** Uploads the picked file. Does nothing if there is an upload already, even a paused or failed one. */
  readonly send = async (picked: PickedWorkoutMedia): Promise<void> => {
    if (this.isClosed || this.state) return
    const { file, fileType } = picked
    const unknown = { progress: null, size: 0, blurHash: '', picture: null }
    this.emit({ ...unknown, fileType, name: file.name, phase: 'preparing' })
    await this.attempt(() => this.target.begin(picked))
  }

  readonly resume = async (): Promise<void> => {
    if (!this.state || !isHalted(this.state)) return
    this.emit({ ...this.state, phase: 'preparing', progress: null })
    await this.attempt(this.target.resume)
  }

  readonly pause = (): Promise<void> => this.target.pause()

  readonly discard = (): Promise<void> => this.attempt(this.target.discard)

  private async attempt(work: () => Promise<Result<void>>): Promise<void> {
    // Waits for the last attempt, because uploads are shown as paused or failed shortly before they have really ended.
    const attempt = this.last.then(work)
    this.last = attempt
    const done = await attempt
    await this.look()
    if (!done.ok) this.announce(errorNotice(done.failure))
  }

  private show(upload: WorkoutMediaUpload | null, progress: number | null): void {
    this.emit(upload && describe(this.target.accountId, upload, progress))
  }
}

function describe(accountId: string, upload: WorkoutMediaUpload, progress: number | null): ShownUpload {
  const { payload, phase, processed, thumbnail } = upload
  const { fileType, displayName: name, size, blurHash } = payload
  const { output, preview } = workoutUploadFiles(accountId, upload)
  const picture = fileType === 'image' ? processed && output : thumbnail && preview
  return { fileType, name, phase, progress, size, blurHash, picture: picture || null }
}

import type {
  WorkoutMediaService,
  WorkoutMediaState,
} from '@/application/workout/media/workout_media_service'
import type { Failure } from '@/core/errors/failure'
import { valueOr } from '@/core/errors/result'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { Cubit } from '@/platform/state_holders/cubit'

export interface WorkoutMediaFiles {
  /** By the ids of the files. Files of which nothing is known yet are missing. */
  readonly files: ReadonlyMap<string, WorkoutMediaState>
  /** Why a download or an inspection has failed; null again with the next download or retry. */
  readonly failure: Failure | null
}

/** The service that keeps the files: one for all movements, or one for a single measurement. */
export type WorkoutMediaKeeper = Pick<
  WorkoutMediaService,
  'changes' | 'findHere' | 'inspect' | 'download' | 'cancel'
>

/** How many files `show` inspects at the same time. */
const together = 2

/** The pictures and videos on a screen: which ones are on this device, and how far the downloads of the others are. */
export class WorkoutMediaCubit extends Cubit<WorkoutMediaFiles> {
  private shown: readonly WorkoutMediaAttachment[] = []
  private again: () => Promise<unknown> = async () => {}
  private isFetchingAll = false
  /** The file that is downloaded as soon as another download has ended. */
  private next: WorkoutMediaAttachment | null = null

  constructor(
    private readonly accountId: string,
    private readonly keeper: WorkoutMediaKeeper,
  ) {
    super({ files: new Map(), failure: null })
    this.own(
      keeper.changes.subscribe(({ fileId, progress }) => {
        const file = this.state.files.get(fileId)
        if (progress !== null && file) this.put({ ...file, downloading: true, progress })
        if (progress !== null) return
        const attachment = this.shown.find((one) => one.fileId === fileId)
        if (attachment) void this.inspect(attachment)
        if (this.next) void this.ensure(this.next)
      }),
    )
  }

  /** Sets the files that the screen shows from now on. */
  readonly show = async (attachments: readonly WorkoutMediaAttachment[]): Promise<void> => {
    const wanted = this.begin('show')
    this.shown = attachments
    const known = attachments.flatMap(({ fileId }) => this.state.files.get(fileId) ?? [])
    this.patch({ files: byFile(known) })
    const unknown = attachments.filter(({ fileId }) => !this.state.files.has(fileId))
    for (const attachment of unknown) void this.findHere(attachment)
    for (let at = 0; at < unknown.length && wanted(); at += together) {
      await Promise.all(unknown.slice(at, at + together).map(this.inspect))
    }
  }

  /** Returns whether the file is on this device afterwards. A download that the user stops is not a failure. */
  readonly download = async (attachment: WorkoutMediaAttachment): Promise<boolean> => {
    this.patch({ failure: null })
    const done = await this.keeper.download(this.accountId, attachment)
    await this.inspect(attachment)
    if (!done.ok) this.fail(done.failure, () => this.download(attachment))
    return Boolean(this.state.files.get(attachment.fileId)?.localPath)
  }

  /** Downloads the files one after the other, until one fails or is stopped. */
  readonly downloadAll = async (): Promise<void> => {
    if (this.isFetchingAll) return
    this.isFetchingAll = true
    try {
      for (const attachment of this.shown) {
        if (this.isClosed || !(await this.download(attachment))) break
      }
    } finally {
      this.isFetchingAll = false
    }
    if (this.state.failure) this.again = this.downloadAll
  }

  /** Downloads a file because the user looks at it. If too many downloads are running, it waits for one to end. */
  readonly ensure = async (attachment: WorkoutMediaAttachment): Promise<void> => {
    this.next = null
    const file = this.state.files.get(attachment.fileId)
    if (file?.localPath || file?.downloading) return
    await this.download(attachment)
    if (this.state.failure?.messageKey === 'workout.media.concurrent_limit') this.next = attachment
  }

  readonly cancel = ({ fileId }: WorkoutMediaAttachment): void => void this.keeper.cancel(fileId)

  /** Repeats what has failed. */
  readonly retry = async (): Promise<void> => {
    this.patch({ failure: null })
    await this.again()
  }

  /** Shows a file that is already on this device, while others are still being inspected. */
  private async findHere(attachment: WorkoutMediaAttachment): Promise<void> {
    const { fileId } = attachment
    const wanted = this.begin(`find ${fileId}`, () => this.shown.includes(attachment))
    const file = valueOr(await this.keeper.findHere(this.accountId, attachment), null)
    if (wanted() && file && !this.state.files.has(fileId)) this.put(file)
  }

  private readonly inspect = async (attachment: WorkoutMediaAttachment): Promise<void> => {
    const { fileId } = attachment
    const isShown = () => this.shown.some((one) => one.fileId === fileId)
    const wanted = this.begin(`inspect ${fileId}`, isShown)
    const found = await this.keeper.inspect(this.accountId, attachment)
    if (!wanted()) return
    const file = found.ok ? found.value : { ...unknownFile, attachment, failure: found.failure }
    this.put(file)
    if (file.failure) this.fail(file.failure, () => Promise.all(this.shown.map(this.inspect)))
  }

  private fail(failure: Failure, again: () => Promise<unknown>): void {
    this.again = again
    this.patch({ failure })
  }

  private put(file: WorkoutMediaState): void {
    this.patch({ files: byFile([...this.state.files.values(), file]) })
  }
}

const unknownFile = { size: null, localPath: null, previewPath: null, downloading: false, progress: 0 }

const byFile = (files: readonly WorkoutMediaState[]) =>
  new Map(files.map((file) => [file.attachment.fileId, file]))

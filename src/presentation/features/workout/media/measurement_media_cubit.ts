import type { Observable } from 'rxjs'
import type { WorkoutMediaService } from '@/application/workout/media/workout_media_service'
import { type Result, success } from '@/core/errors/result'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import type { MeasurementMediaRepository } from '@/domain/workout/records/body_measurement_repository'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

interface MeasurementMedia {
  readonly accountId: string
  readonly owner: MeasurementOwner
  readonly media: Pick<MeasurementMediaRepository, 'list' | 'delete'>
  /** Keeps the files of this measurement only. Ends together with this cubit. */
  readonly keeper: WorkoutMediaService
  /** Emits when a file was attached. */
  readonly attached: Observable<unknown>
}

/** The photos and videos of one measurement. */
export class MeasurementMediaCubit extends PagedCubit<WorkoutMediaAttachment> {
  readonly keeper: WorkoutMediaService
  private count = 0

  constructor(private readonly of: MeasurementMedia) {
    const { owner, media, keeper, attached } = of
    super({
      query: null,
      keyOf: ({ id }) => id,
      fetch: async (_, cursor) => {
        const page = await media.list(owner, cursor)
        if (page.ok) this.count = page.value.totalCount
        return page
      },
    })
    this.keeper = keeper
    this.own(attached.subscribe(() => void this.load()))
    this.own(() => keeper.dispose())
  }

  /** The number of all files, even if not all are loaded yet. Changes only together with the list. */
  get totalCount(): number {
    return this.count
  }

  readonly delete = async (attachment: WorkoutMediaAttachment): Promise<Result<void>> => {
    const { accountId, owner, media, keeper } = this.of
    const deleted = await media.delete(owner, attachment.id)
    if (!deleted.ok) return deleted
    // The file is deleted for everybody now, even if its copy on this device cannot be removed.
    await keeper.remove(accountId, attachment)
    await this.load()
    return success()
  }
}

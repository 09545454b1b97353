import { type Observable, Subject } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Failure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { type Result, success } from '@/core/errors/result'
import type { MeasurementUpload, MeasurementUploadStore } from '@/domain/workout/media/measurement_upload'
import { attachmentOf, type WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import type { MeasurementMediaRepository } from '@/domain/workout/records/body_measurement_repository'
import type { WorkoutMediaService } from '../media/workout_media_service'
import type {
  NewWorkoutUpload,
  PickedWorkoutMedia,
  WorkoutMediaUploads,
  WorkoutUploadTarget,
} from '../media/workout_media_uploads'

export interface MeasurementUploadUpdate {
  readonly accountId: string
  readonly owner: MeasurementOwner
  /** Null when the file is attached. */
  readonly upload: MeasurementUpload | null
  /** From 0 to 1; null if it is unknown. */
  readonly progress: number | null
}

interface Services {
  readonly uploads: WorkoutMediaUploads
  readonly store: MeasurementUploadStore
  readonly media: Pick<MeasurementMediaRepository, 'list' | 'add' | 'discardUpload'>
  readonly copiesOf: (
    accountId: string,
    owner: MeasurementOwner,
  ) => Pick<WorkoutMediaService, 'keep' | 'remove'>
  readonly guard: Guard
}

/** Uploads pictures and videos for body measurements, one at a time for each measurement. */
export class MeasurementUploads {
  private readonly updates = new Subject<MeasurementUploadUpdate>()

  /** Emits the updates of all accounts. */
  readonly changes: Observable<MeasurementUploadUpdate> = this.updates

  constructor(private readonly services: Services) {}

  begin(accountId: string, owner: MeasurementOwner, picked: PickedWorkoutMedia): Promise<Result<void>> {
    const describe = (upload: WorkoutMediaUpload) => ({ ...upload, owner })
    return this.send(accountId, owner, { picked, describe })
  }

  resume(accountId: string, owner: MeasurementOwner): Promise<Result<void>> {
    return this.send(accountId, owner, null)
  }

  /** Resolves when the upload has stopped. */
  pause(accountId: string, owner: MeasurementOwner): Promise<void> {
    return this.services.uploads.pause(accountId, keyOf(owner))
  }

  /** An interrupted upload counts as paused. */
  find(accountId: string, owner: MeasurementOwner): Promise<MeasurementUpload | null> {
    return this.services.uploads.find(accountId, this.target(accountId, owner))
  }

  /** `access`: the measurement in the category in which the account can reach it now, if `owner` names another one. */
  async discard(accountId: string, owner: MeasurementOwner, access = owner): Promise<Result<void>> {
    await this.pause(accountId, owner)
    return this.services.uploads.discard(accountId, this.target(accountId, owner, access))
  }

  /** Returns the attached files that can be listed. Has to be called while the measurement still exists. */
  async findAttached(
    accountId: string,
    owner: MeasurementOwner,
    cursor: string | null = null,
  ): Promise<readonly WorkoutMediaAttachment[]> {
    const page = await this.look(accountId, owner, cursor)
    if (!page.ok) return []
    const { items, next } = page.value
    if (next === null || next === cursor) return items
    return [...items, ...(await this.findAttached(accountId, owner, next))]
  }

  /** Discards the uploads of a deleted measurement from all categories, and deletes the local copies of its files. */
  async discardAll(
    accountId: string,
    owner: MeasurementOwner,
    attached: Promise<readonly WorkoutMediaAttachment[]>,
  ): Promise<Result<void>> {
    const { store, copiesOf } = this.services
    for (const attachment of await attached) await copiesOf(accountId, owner).remove(accountId, attachment)
    const { measurementId, athleteId } = owner
    for (const { owner: one } of await store.list(accountId)) {
      if (one.measurementId !== measurementId || one.athleteId !== athleteId) continue
      const discarded = await this.discard(accountId, one, owner)
      if (!discarded.ok) return discarded
    }
    return success()
  }

  /** Discards the athlete's uploads for measurements that no longer exist: other devices can delete them. */
  reconcile(
    accountId: string,
    { categoryId, athleteId }: Omit<MeasurementOwner, 'measurementId'>,
    isWanted: () => boolean,
  ): Promise<void> {
    const { store, uploads, guard } = this.services
    return guard.runBoundary(async () => {
      for (const { owner } of await store.list(accountId)) {
        if (!isWanted()) return
        if (owner.athleteId !== athleteId || uploads.isRunning(accountId, keyOf(owner))) continue
        const access = { ...owner, categoryId }
        const found = await this.look(accountId, access)
        if (!found.ok && isGone(found.failure) && isWanted()) await this.discard(accountId, owner, access)
      }
    }, 'MeasurementUploads.reconcile')
  }

  private async send(
    accountId: string,
    owner: MeasurementOwner,
    first: NewWorkoutUpload<MeasurementUpload> | null,
  ): Promise<Result<void>> {
    const sent = await this.services.uploads.upload(accountId, this.target(accountId, owner), first)
    if (!sent.ok && isGone(sent.failure)) await this.discard(accountId, owner)
    return sent
  }

  private look(accountId: string, owner: MeasurementOwner, cursor: string | null = null) {
    return AccountContext.run(accountId, () => this.services.media.list(owner, cursor))
  }

  private target(
    accountId: string,
    owner: MeasurementOwner,
    access = owner,
  ): WorkoutUploadTarget<MeasurementUpload, void> {
    const { store, media, copiesOf } = this.services
    const tell = (upload: MeasurementUpload | null, progress: number | null) =>
      this.updates.next({ accountId, owner, upload, progress })
    return {
      key: keyOf(owner),
      requestSource: 'bodyMeasurement',
      read: () => store.read(accountId, owner),
      look: () => this.look(accountId, owner),
      create: (upload) => store.create(accountId, upload),
      save: (upload) => store.save(accountId, upload),
      remove: () => store.remove(accountId, owner),
      attach: (upload) => media.add(owner, attachmentOf(upload)),
      keep: (upload) => copiesOf(accountId, owner).keep(accountId, upload),
      discard: async (_, fileId) => {
        const discarded = await media.discardUpload(access, fileId)
        return !discarded.ok && isGone(discarded.failure) ? success() : discarded
      },
      report: tell,
      tellAttached: () => tell(null, null),
    }
  }
}

const isGone = ({ messageKey }: Failure) => messageKey === 'workout.measurements.media.record_missing'

const keyOf = ({ categoryId, athleteId, measurementId }: MeasurementOwner) =>
  `${categoryId}/${athleteId}/${measurementId}`

import { type Observable, Subject } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type {
  WorkoutMovementUpload,
  WorkoutMovementUploadStore,
} from '@/domain/workout/media/movement_upload'
import { attachmentOf, type WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import type { WorkoutMediaService } from '../media/workout_media_service'
import type {
  NewWorkoutUpload,
  PickedWorkoutMedia,
  WorkoutMediaUploads,
  WorkoutUploadTarget,
} from '../media/workout_media_uploads'

export interface NewMovementMedia {
  readonly categoryId: string
  readonly movementId: string
  /** Whether the file becomes the movement's main one. */
  readonly primary: boolean
  readonly picked: PickedWorkoutMedia
}

export interface MovementUploadUpdate {
  readonly accountId: string
  readonly movementId: string
  /** Null when the file is attached, or the movement is gone. */
  readonly upload: WorkoutMovementUpload | null
  /** From 0 to 1; null if it is unknown. */
  readonly progress: number | null
  /** The movement with the new file. Null until the file is attached, or if the movement's present state is unknown. */
  readonly movement: WorkoutMovement | null
}

/** Uploads pictures and videos for the movements of a coach's library, one at a time for each movement. */
export class MovementUploads {
  private readonly updates = new Subject<MovementUploadUpdate>()

  /** Emits the updates of all accounts. */
  readonly changes: Observable<MovementUploadUpdate> = this.updates

  constructor(
    private readonly uploads: WorkoutMediaUploads,
    private readonly store: WorkoutMovementUploadStore,
    private readonly movements: Pick<WorkoutMovementRepository, 'addAttachment' | 'exists' | 'discardUpload'>,
    private readonly media: Pick<WorkoutMediaService, 'keep'>,
    private readonly guard: Guard,
  ) {}

  begin(accountId: string, { movementId, categoryId, primary, picked }: NewMovementMedia) {
    const describe = (upload: WorkoutMediaUpload) => ({ ...upload, movementId, categoryId, primary })
    return this.send(accountId, movementId, { picked, describe })
  }

  resume(accountId: string, movementId: string): Promise<Result<void>> {
    return this.send(accountId, movementId, null)
  }

  /** Resolves when the upload has stopped. */
  pause(accountId: string, movementId: string): Promise<void> {
    return this.uploads.pause(accountId, movementId)
  }

  discard(accountId: string, movementId: string): Promise<Result<void>> {
    return this.uploads.discard(accountId, this.target(accountId, movementId))
  }

  /** Discards the uploads for movements that were deleted. */
  reconcile(accountId: string): Promise<void> {
    const { store, uploads, movements, updates, guard } = this
    return guard.runBoundary(async () => {
      for (const { movementId, categoryId } of await store.list(accountId)) {
        if (uploads.isRunning(accountId, movementId)) continue
        const found = await AccountContext.run(accountId, () => movements.exists(categoryId, movementId))
        if (!found.ok || found.value) continue
        const { ok } = await this.discard(accountId, movementId)
        if (ok) updates.next({ accountId, movementId, upload: null, progress: null, movement: null })
      }
    }, 'MovementUploads.reconcile')
  }

  /** An interrupted upload counts as paused. */
  find(accountId: string, movementId: string): Promise<WorkoutMovementUpload | null> {
    return this.uploads.find(accountId, this.target(accountId, movementId))
  }

  private async send(
    accountId: string,
    movementId: string,
    first: NewWorkoutUpload<WorkoutMovementUpload> | null,
  ): Promise<Result<void>> {
    const sent = await this.uploads.upload(accountId, this.target(accountId, movementId), first)
    if (!sent.ok) void this.reconcile(accountId)
    return sent
  }

  private target(
    accountId: string,
    movementId: string,
  ): WorkoutUploadTarget<WorkoutMovementUpload, WorkoutMovement> {
    const { store, movements, updates } = this
    const id = { accountId, movementId }
    return {
      key: movementId,
      requestSource: 'workoutMovement',
      read: () => store.read(accountId, movementId),
      create: (upload) => store.create(accountId, upload),
      save: (upload) => store.save(accountId, upload),
      remove: () => store.remove(accountId, movementId),
      attach: (upload) =>
        movements.addAttachment(upload.categoryId, movementId, {
          ...attachmentOf(upload),
          isPrimary: upload.primary,
        }),
      keep: (upload) => this.media.keep(accountId, upload),
      discard: (_, fileId) => movements.discardUpload(movementId, fileId),
      report: (upload, progress) => updates.next({ ...id, upload, progress, movement: null }),
      tellAttached: (movement) => updates.next({ ...id, upload: null, progress: null, movement }),
    }
  }
}

import type { Result } from '@/core/errors/result'
import type { WorkoutMediaUpload } from './workout_media_upload'

/** The one file that is on its way to a movement. */
export interface WorkoutMovementUpload extends WorkoutMediaUpload {
  readonly movementId: string
  /** The category of the workspace, or its group. */
  readonly categoryId: string
  /** It will be the movement's main one. */
  readonly primary: boolean
}

export abstract class WorkoutMovementUploadStore {
  /** False when the movement has one already, which stays as it is. */
  abstract create(accountId: string, upload: WorkoutMovementUpload): Promise<boolean>
  abstract save(accountId: string, upload: WorkoutMovementUpload): Promise<void>
  abstract list(accountId: string): Promise<WorkoutMovementUpload[]>
  abstract read(accountId: string, movementId: string): Promise<WorkoutMovementUpload | null>
  abstract remove(accountId: string, movementId: string): Promise<void>
}

export abstract class MovementUploadRepository {
  /** False when it was deleted, perhaps on another device. */
  abstract hasMovement(categoryId: string, movementId: string): Promise<Result<boolean>>
  /** Also when the movement is gone, and nothing can be attached to it any more. */
  abstract discard(movementId: string, fileId: string): Promise<Result<void>>
}

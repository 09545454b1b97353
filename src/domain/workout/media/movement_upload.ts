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

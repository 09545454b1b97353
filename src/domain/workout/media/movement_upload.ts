import type { WorkoutMediaUpload } from './workout_media_upload'

/** A file that is being uploaded to a movement. There is one at a time for each movement. */
export interface WorkoutMovementUpload extends WorkoutMediaUpload {
  readonly movementId: string
  /** The sports category of the workspace, or the group of that category. */
  readonly categoryId: string
  /** Whether the file will be the movement's main one. */
  readonly primary: boolean
}

export abstract class WorkoutMovementUploadStore {
  /** Returns false if the movement already has an upload, which stays as it is. */
  abstract create(accountId: string, upload: WorkoutMovementUpload): Promise<boolean>
  abstract save(accountId: string, upload: WorkoutMovementUpload): Promise<void>
  abstract list(accountId: string): Promise<WorkoutMovementUpload[]>
  abstract read(accountId: string, movementId: string): Promise<WorkoutMovementUpload | null>
  abstract remove(accountId: string, movementId: string): Promise<void>
}

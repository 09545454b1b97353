import type { Filled, Flag, NewRow, Row, Table } from '@/platform/database/table'

/** The current media upload of a movement. There is at most one. */
export interface WorkoutMovementUploads {
  account_id: string
  movement_id: string
  category_id: string
  source: string
  is_primary: Flag
  payload: string
  phase: Filled<string>
  error: string | null
  processed: Filled<Flag>
  uploaded: Filled<Flag>
}

export type WorkoutMovementUploadRow = Row<WorkoutMovementUploads>
export type NewWorkoutMovementUpload = NewRow<WorkoutMovementUploads>

export const workoutMovementUploads: Table<WorkoutMovementUploads> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "workout_movement_uploads" (
      "account_id" TEXT NOT NULL,
      "movement_id" TEXT NOT NULL,
      "category_id" TEXT NOT NULL,
      "source" TEXT NOT NULL,
      "is_primary" INTEGER NOT NULL CHECK ("is_primary" IN (0, 1)),
      "payload" TEXT NOT NULL,
      "phase" TEXT NOT NULL DEFAULT 'preparing',
      "error" TEXT NULL,
      "processed" INTEGER NOT NULL DEFAULT 0 CHECK ("processed" IN (0, 1)),
      "uploaded" INTEGER NOT NULL DEFAULT 0 CHECK ("uploaded" IN (0, 1)),
      PRIMARY KEY ("account_id", "movement_id")
    )`,
  ],
}

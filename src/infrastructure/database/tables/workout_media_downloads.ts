import type { Filled, Flag, NewRow, Row, Table } from '@/platform/database/table'

/** What is known of media files: size, version, and whether the whole file is on this device. */
export interface WorkoutMediaDownloads {
  account_id: string
  file_id: string
  size: number
  version: string
  complete: Filled<Flag>
}

export type WorkoutMediaDownloadRow = Row<WorkoutMediaDownloads>
export type NewWorkoutMediaDownload = NewRow<WorkoutMediaDownloads>

export const workoutMediaDownloads: Table<WorkoutMediaDownloads> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "workout_media_downloads" (
      "account_id" TEXT NOT NULL,
      "file_id" TEXT NOT NULL,
      "size" INTEGER NOT NULL,
      "version" TEXT NOT NULL,
      "complete" INTEGER NOT NULL DEFAULT 0 CHECK ("complete" IN (0, 1)),
      PRIMARY KEY ("account_id", "file_id")
    )`,
  ],
}

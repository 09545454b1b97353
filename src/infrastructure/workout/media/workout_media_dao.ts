import type { AppDatabase } from '@/infrastructure/database/app_database'
import type {
  NewWorkoutMediaDownload,
  WorkoutMediaDownloadRow,
} from '@/infrastructure/database/tables/workout_media_downloads'
import type {
  NewWorkoutMovementUpload,
  WorkoutMovementUploadRow,
} from '@/infrastructure/database/tables/workout_movement_uploads'

/** Stores the uploads for movements that are not finished, and details of downloaded files. */
export class WorkoutMediaDao {
  constructor(private readonly database: AppDatabase) {}

  /** Returns false if the movement has an upload already, which stays as it is. */
  async createUpload(upload: NewWorkoutMovementUpload): Promise<boolean> {
    return (await this.database.insertIfAbsent('workout_movement_uploads', upload)) !== null
  }

  async saveUpload(upload: NewWorkoutMovementUpload): Promise<void> {
    await this.database.upsert('workout_movement_uploads', upload)
  }

  listUploads(accountId: string): Promise<WorkoutMovementUploadRow[]> {
    return this.database.all('SELECT * FROM workout_movement_uploads WHERE account_id=?', [accountId])
  }

  readUpload(accountId: string, movementId: string): Promise<WorkoutMovementUploadRow | null> {
    return this.database.first(
      'SELECT * FROM workout_movement_uploads WHERE account_id=? AND movement_id=?',
      [accountId, movementId],
    )
  }

  async removeUpload(accountId: string, movementId: string): Promise<void> {
    await this.database.run('DELETE FROM workout_movement_uploads WHERE account_id=? AND movement_id=?', [
      accountId,
      movementId,
    ])
  }

  async saveDownload(download: NewWorkoutMediaDownload): Promise<void> {
    await this.database.upsert('workout_media_downloads', download)
  }

  async saveDownloadIfAbsent(download: NewWorkoutMediaDownload): Promise<void> {
    await this.database.insertIfAbsent('workout_media_downloads', download)
  }

  readDownload(accountId: string, fileId: string): Promise<WorkoutMediaDownloadRow | null> {
    return this.database.first('SELECT * FROM workout_media_downloads WHERE account_id=? AND file_id=?', [
      accountId,
      fileId,
    ])
  }
}

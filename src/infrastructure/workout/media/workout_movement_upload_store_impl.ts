import { isTrue, object, parseJson } from '@/core/json/json_reader'
import {
  type WorkoutMovementUpload,
  WorkoutMovementUploadStore,
} from '@/domain/workout/media/movement_upload'
import type {
  NewWorkoutMovementUpload,
  WorkoutMovementUploadRow,
} from '@/infrastructure/database/tables/workout_movement_uploads'
import type { WorkoutLibraryScope } from '../programs/workout_library_scope'
import type { WorkoutMediaDao } from './workout_media_dao'
import { payloadToJson, readError, readPayload, readPhase } from './workout_upload_dto'

const readFiles = object((field, json) => ({
  payload: readPayload(json),
  thumbnail: field('thumbnail', readPayload, null),
  thumbnailUploaded: field('thumbnailUploaded', isTrue, false),
}))

export class WorkoutMovementUploadStoreImpl extends WorkoutMovementUploadStore {
  constructor(
    private readonly dao: WorkoutMediaDao,
    private readonly library: WorkoutLibraryScope,
  ) {
    super()
  }

  async create(accountId: string, upload: WorkoutMovementUpload): Promise<boolean> {
    return this.dao.createUpload(this.toRow(accountId, upload))
  }

  async save(accountId: string, upload: WorkoutMovementUpload): Promise<void> {
    await this.dao.saveUpload(this.toRow(accountId, upload))
  }

  async list(accountId: string): Promise<WorkoutMovementUpload[]> {
    return (await this.dao.listUploads(accountId)).map(uploadOf)
  }

  async read(accountId: string, movementId: string): Promise<WorkoutMovementUpload | null> {
    const row = await this.dao.readUpload(accountId, movementId)
    return row && uploadOf(row)
  }

  remove(accountId: string, movementId: string): Promise<void> {
    return this.dao.removeUpload(accountId, movementId)
  }

  private toRow(accountId: string, upload: WorkoutMovementUpload): NewWorkoutMovementUpload {
    const { payload, thumbnail, thumbnailUploaded } = upload
    return {
      account_id: accountId,
      movement_id: upload.movementId,
      category_id: this.library.resolve(upload.categoryId, accountId),
      source: upload.source,
      is_primary: upload.primary,
      payload: JSON.stringify({
        ...payloadToJson(payload),
        ...(thumbnail && { thumbnail: payloadToJson(thumbnail) }),
        thumbnailUploaded,
      }),
      phase: upload.phase,
      error: upload.error,
      processed: upload.processed,
      uploaded: upload.uploaded,
    }
  }
}

const uploadOf = (row: WorkoutMovementUploadRow): WorkoutMovementUpload => ({
  ...parseJson(row.payload, readFiles, 'Stored upload'),
  movementId: row.movement_id,
  categoryId: row.category_id,
  primary: row.is_primary === 1,
  source: row.source,
  phase: readPhase(row.phase),
  error: readError(row.error),
  processed: row.processed === 1,
  uploaded: row.uploaded === 1,
})

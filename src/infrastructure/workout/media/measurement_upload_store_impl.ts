import { isTrue, type JsonRecord, object, text } from '@/core/json/json_reader'
import { type MeasurementUpload, MeasurementUploadStore } from '@/domain/workout/media/measurement_upload'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import { documentKeys, type WorkoutDocumentDao } from '../offline/workout_document_dao'
import { payloadToJson, readError, readPayload, readPhase } from './workout_upload_dto'

const readUpload = object<MeasurementUpload>((field) => ({
  owner: {
    categoryId: field('categoryId', text),
    athleteId: field('athleteId', text),
    measurementId: field('measurementId', text),
  },
  source: field('source', text),
  payload: field('payload', readPayload),
  phase: readPhase(field('phase', text, null)),
  error: readError(field('error', text, null)),
  processed: field('processed', isTrue, false),
  uploaded: field('uploaded', isTrue, false),
  thumbnailUploaded: field('thumbnailUploaded', isTrue, false),
  thumbnail: field('thumbnail', readPayload, null),
}))

export class MeasurementUploadStoreImpl extends MeasurementUploadStore {
  constructor(private readonly documents: WorkoutDocumentDao) {
    super()
  }

  create(accountId: string, upload: MeasurementUpload): Promise<boolean> {
    return this.documents.create(accountId, keyOf(upload.owner), toJson(upload))
  }

  save(accountId: string, upload: MeasurementUpload): Promise<void> {
    return this.documents.save(accountId, keyOf(upload.owner), toJson(upload))
  }

  async read(accountId: string, owner: MeasurementOwner): Promise<MeasurementUpload | null> {
    const stored = await this.documents.get(accountId, keyOf(owner))
    return stored && readUpload(stored)
  }

  remove(accountId: string, owner: MeasurementOwner): Promise<void> {
    return this.documents.delete(accountId, keyOf(owner))
  }

  async list(accountId: string): Promise<MeasurementUpload[]> {
    const stored = await this.documents.list(accountId, documentKeys.measurementUploads, readUpload)
    return stored.map(({ value }) => value)
  }
}

function keyOf({ categoryId, athleteId, measurementId }: MeasurementOwner): string {
  return `${documentKeys.measurementUploads}body-measurement/${categoryId}/${athleteId}/${measurementId}`
}

function toJson({ owner, payload, thumbnail, ...upload }: MeasurementUpload): JsonRecord {
  return {
    ...owner,
    ...upload,
    payload: payloadToJson(payload),
    ...(thumbnail && { thumbnail: payloadToJson(thumbnail) }),
  }
}

import type { MeasurementOwner } from '../records/body_measurement'
import type { WorkoutMediaUpload } from './workout_media_upload'

/** The one file that is on its way to a measurement, from the category in which it was added. */
export interface MeasurementUpload extends WorkoutMediaUpload {
  readonly owner: MeasurementOwner
}

export abstract class MeasurementUploadStore {
  /** False when there is one already, which stays as it is. */
  abstract create(accountId: string, upload: MeasurementUpload): Promise<boolean>
  abstract save(accountId: string, upload: MeasurementUpload): Promise<void>
  abstract read(accountId: string, owner: MeasurementOwner): Promise<MeasurementUpload | null>
  abstract remove(accountId: string, owner: MeasurementOwner): Promise<void>
  /** Those of all measurements. */
  abstract list(accountId: string): Promise<MeasurementUpload[]>
}

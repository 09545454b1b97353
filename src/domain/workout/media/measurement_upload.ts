import type { MeasurementOwner } from '../records/body_measurement'
import type { WorkoutMediaUpload } from './workout_media_upload'

/** A file that is being uploaded to a measurement. There is one at a time for each `owner`. */
export interface MeasurementUpload extends WorkoutMediaUpload {
  readonly owner: MeasurementOwner
}

export abstract class MeasurementUploadStore {
  /** Returns false if there is already an upload for the `owner`, which stays as it is. */
  abstract create(accountId: string, upload: MeasurementUpload): Promise<boolean>
  abstract save(accountId: string, upload: MeasurementUpload): Promise<void>
  abstract read(accountId: string, owner: MeasurementOwner): Promise<MeasurementUpload | null>
  abstract remove(accountId: string, owner: MeasurementOwner): Promise<void>
  /** The uploads to all measurements. */
  abstract list(accountId: string): Promise<MeasurementUpload[]>
}

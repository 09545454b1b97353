import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { NewMediaAttachment } from '../movements/workout_movement'
import type { WorkoutMediaAttachment } from '../programs/program_tree'
import type {
  BodyMeasurement,
  MeasuredValues,
  MeasurementOwner,
  MeasurementProgress,
} from './body_measurement'
import type { MeasurementField } from './measurement_field'

/** Whose records: `athleteId` is an athlete of the coach who asks, or null for the user's own records. */
export interface RecordScope {
  readonly categoryId: string
  readonly athleteId: string | null
}

export abstract class BodyMeasurementRepository {
  /** Newest first. */
  abstract list(scope: RecordScope, cursor: string | null): Promise<Result<Page<BodyMeasurement>>>
  /** Returns null if the measurement no longer exists. */
  abstract find(scope: RecordScope, measurementId: string): Promise<Result<BodyMeasurement | null>>
  /** Returns the id of the new measurement. Fails if the day already has one. */
  abstract create(scope: RecordScope, date: Date, values: MeasuredValues): Promise<Result<string>>
  abstract delete(scope: RecordScope, measurement: BodyMeasurement): Promise<Result<void>>
  abstract getProgress(
    scope: RecordScope,
    field: MeasurementField,
    period: { from: Date; to: Date },
  ): Promise<Result<MeasurementProgress>>
}

/** The photos and videos of a measurement. */
export abstract class MeasurementMediaRepository {
  abstract list(
    owner: MeasurementOwner,
    cursor: string | null,
  ): Promise<Result<Page<WorkoutMediaAttachment> & { totalCount: number }>>
  abstract add(owner: MeasurementOwner, attachment: NewMediaAttachment): Promise<Result<void>>
  abstract delete(owner: MeasurementOwner, attachmentId: string): Promise<Result<void>>
  /** Has the service delete an uploaded file that was not attached. */
  abstract discardUpload(owner: MeasurementOwner, fileId: string): Promise<Result<void>>
  /** Returns the access token with which an attachment is downloaded. */
  abstract getAccessToken(owner: MeasurementOwner, attachmentId: string): Promise<Result<string>>
}

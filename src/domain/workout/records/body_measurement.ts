import type { MeasurementField } from './measurement_field'

export type MeasuredValues = Readonly<Partial<Record<MeasurementField, number>>>

/** The body measurements of one person on one day. There is at most one record for each day and sport. */
export interface BodyMeasurement {
  readonly id: string
  /** Local midnight. */
  readonly date: Date
  readonly values: MeasuredValues
  /** Photos and videos. */
  readonly attachmentCount: number
}

/** Identifies a measurement in requests for its photos and videos. */
export interface MeasurementOwner {
  readonly measurementId: string
  readonly categoryId: string
  readonly athleteId: string
}

export interface MeasurementPoint {
  readonly date: Date
  readonly value: number
}

/** How the value of one field has changed over a period. */
export interface MeasurementProgress {
  readonly points: readonly MeasurementPoint[]
  readonly first: MeasurementPoint | null
  readonly last: MeasurementPoint | null
  /** How many days each point stands for. If there are several, its value is their last measurement. */
  readonly bucketDays: number
  readonly change: number | null
  readonly percentChange: number | null
}

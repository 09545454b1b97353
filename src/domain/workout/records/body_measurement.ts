import type { MeasurementField } from './measurement_field'

export type MeasuredValues = Readonly<Partial<Record<MeasurementField, number>>>

/** What was measured of somebody on a day. There is one of each day. */
export interface BodyMeasurement {
  readonly id: string
  /** Local midnight. */
  readonly date: Date
  readonly values: MeasuredValues
  /** Photos and videos. */
  readonly attachmentCount: number
}

/** Whose measurement, as its media are addressed. */
export interface MeasurementOwner {
  readonly measurementId: string
  readonly categoryId: string
  readonly athleteId: string
}

export interface MeasurementPoint {
  readonly date: Date
  readonly value: number
}

/** How one field changed over a time. */
export interface MeasurementProgress {
  readonly points: readonly MeasurementPoint[]
  readonly first: MeasurementPoint | null
  readonly last: MeasurementPoint | null
  /** With more than one day, a point is the last measurement of so many days. */
  readonly bucketDays: number
  readonly change: number | null
  readonly percentChange: number | null
}

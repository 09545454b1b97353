/*
 * Describes what is stored about an athlete's body on a day and reads it back, either as the whole
 * table or as the sorted records of one athlete in one sport.
 */
import type { State } from '../../frame/state.ts'
import type { Attachment } from './attachments.ts'

export const lengths = [
  'heightCm',
  'neckCm',
  'shoulderCm',
  'chestCm',
  'waistCm',
  'hipCm',
  'thighCm',
  'calfCm',
  'upperArmCm',
  'forearmCm',
] as const

/**
 * The record type takes its optional numbers from this list, so a name added here becomes a field
 * there, too.
 */
export const measures = ['weightKg', ...lengths, 'bodyFatPercentage'] as const

/** The body measurements of an athlete on one day. */
export type BodyMeasurement = Partial<Record<(typeof measures)[number], number>> & {
  id: string
  athleteId: string
  categoryId: string
  date: string
  attachments: Attachment[]
}

export const bodyMeasurementsIn = (state: State) => state.table<BodyMeasurement>('body_measurements')

/** All measurements of an athlete in a sport, newest first. */
export const bodyMeasurementsOf = (state: State, athleteId: string, categoryId: string): BodyMeasurement[] =>
  [...bodyMeasurementsIn(state).values()]
    .filter((one) => one.athleteId === athleteId && one.categoryId === categoryId)
    .toSorted((one, other) => other.date.localeCompare(one.date))

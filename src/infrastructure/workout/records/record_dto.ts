import { FormatException } from '@/core/exceptions/format_exception'
import { calendarDay } from '@/core/json/calendar_day'
import {
  anyInteger,
  anyNumber,
  anyText,
  dateTime,
  integer,
  type JsonReader,
  looseList,
  number,
  objectInEitherCase,
  orNull,
  record,
  text,
} from '@/core/json/json_reader'
import { numberedPage, page } from '@/core/json/page'
import type {
  BodyMeasurement,
  MeasurementPoint,
  MeasurementProgress,
} from '@/domain/workout/records/body_measurement'
import { allMeasurementFields } from '@/domain/workout/records/measurement_field'
import type { MovementStrength, MovementStrengthList, OneRepMax } from '@/domain/workout/records/one_rep_max'
import { readAttachment } from '../programs/program_tree_dto'

/** Reads the id of a new record: a text or a number, which comes alone or within an object. */
export const readNewId: JsonReader<string> = (value, name) => {
  const id = orNull(record)(value)?.data ?? value
  if ((typeof id === 'string' && id !== '') || typeof id === 'number') return String(id)
  throw new FormatException(`${name} doesn't contain an id`)
}

const readMeasurement = objectInEitherCase<BodyMeasurement>((field) => ({
  id: field('id', anyText),
  date: field('date', calendarDay),
  values: Object.fromEntries(
    allMeasurementFields.flatMap((name) => {
      const value = field(name, orNull(anyNumber), null)
      return value === null ? [] : [[name, value]]
    }),
  ),
  attachmentCount: field('attachmentCount', orNull(anyInteger), null) ?? 0,
}))

export const readMeasurementPage = page(readMeasurement)

const readPoint = objectInEitherCase<MeasurementPoint>((field) => ({
  date: field('date', calendarDay),
  value: field('value', number),
}))

export const readMeasurementProgress = objectInEitherCase<MeasurementProgress>((field) => ({
  points: field('points', looseList(readPoint)),
  first: field('first', readPoint, null),
  last: field('last', readPoint, null),
  bucketDays: field('bucketDays', integer),
  change: field('change', number, null),
  percentChange: field('percentChange', number, null),
}))

const readMediaItems = page(readAttachment)

export const readMeasurementMedia = objectInEitherCase((field, json) => ({
  ...readMediaItems(json),
  totalCount: field('totalCount', anyInteger, 0),
}))

const readStrength = objectInEitherCase<MovementStrength>((field) => ({
  movementId: field('movementId', anyText),
  name: field('movementName', anyText, ''),
  latestValueKg: field('latestValueKg', orNull(anyNumber), null),
  latestMeasuredAtUtc: field('latestMeasuredAtUtc', orNull(dateTime), null),
}))

const readCategory = objectInEitherCase((field) => ({
  id: field('id', anyText),
  name: field('name', anyText, ''),
  movementCount: field('movementCount', anyInteger, 0),
}))

export const readStrengthPage = (pageNumber: number) =>
  objectInEitherCase<MovementStrengthList>((field, json) => ({
    ...numberedPage(readStrength, pageNumber)(json),
    categories: field('categories', orNull(looseList(readCategory)), null),
    movementCategoryId: field('movementCategoryId', anyText, null),
  }))

export const readOneRepMaxPage = page(
  objectInEitherCase<OneRepMax>((field) => ({
    id: field('id', anyText),
    valueKg: field('valueKg', anyNumber),
    measuredAtUtc: field('measuredAtUtc', dateTime),
    isCoachReported: field('source', text, '') === 'coach_reported',
  })),
)

import { FormatException } from '@/core/exceptions/format_exception'
import type { JsonReader } from './json_reader'

/**
 * Reads a day without a time, such as a birthday, as midnight in local time. Services send a timestamp in UTC. Only its
 * date counts, because converting it to local time could change the day.
 */
export const calendarDay: JsonReader<Date> = (value, name) => {
  const parts = typeof value === 'string' && /^(\d{4})-(\d\d)-(\d\d)/.exec(value)
  if (!parts) throw new FormatException(`${name} doesn't contain a calendar day`)
  return new Date(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]))
}

/** Writes the local date as services expect it: as midnight in UTC. */
export function calendarDayToJson(date: Date): string {
  return new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate())).toISOString()
}

/** Returns the date in the user's time zone, as "2025-03-01". */
export function localDay(moment: Date): string {
  const padded = (part: number, length: number) => String(part).padStart(length, '0')
  return [
    padded(moment.getFullYear(), 4),
    padded(moment.getMonth() + 1, 2),
    padded(moment.getDate(), 2),
  ].join('-')
}

/** Returns the date in UTC, for services that count days in UTC. */
export function utcDay(moment: Date): string {
  return moment.toISOString().slice(0, 10)
}

/**
 * Returns a consecutive number for the local date, to count the days between two moments. Days of 23 or 25 hours count
 * as one.
 */
export function dayNumber(moment: Date): number {
  return Date.UTC(moment.getFullYear(), moment.getMonth(), moment.getDate()) / 86_400_000
}

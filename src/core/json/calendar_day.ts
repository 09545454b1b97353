import { FormatException } from '@/core/exceptions/format_exception'
import type { JsonReader } from './json_reader'

/**
 * A day without a time, such as a birthday, as local midnight. Services write it as a moment in UTC; only its
 * year, month and day count, because a time zone would move it to the day before.
 */
export const calendarDay: JsonReader<Date> = (value, name) => {
  const parts = typeof value === 'string' && /^(\d{4})-(\d\d)-(\d\d)/.exec(value)
  if (!parts) throw new FormatException(`${name} doesn't contain a calendar day`)
  return new Date(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]))
}

/** The day of a local time, as services expect it: midnight in UTC. */
export function calendarDayToJson(date: Date): string {
  return new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate())).toISOString()
}

/** The day on which the user lives the moment, as "2025-03-01": what "today" means in questions about a day. */
export function localDay(moment: Date): string {
  const padded = (part: number, length: number) => String(part).padStart(length, '0')
  return [
    padded(moment.getFullYear(), 4),
    padded(moment.getMonth() + 1, 2),
    padded(moment.getDate(), 2),
  ].join('-')
}

/** The day of the moment in UTC, for services that count days so. */
export function utcDay(moment: Date): string {
  return moment.toISOString().slice(0, 10)
}

/** The local day of a moment as a number, to count the days between two: a day of 23 or 25 hours is one, too. */
export function dayNumber(moment: Date): number {
  return Date.UTC(moment.getFullYear(), moment.getMonth(), moment.getDate()) / 86_400_000
}

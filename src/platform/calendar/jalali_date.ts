/** A day of the Persian solar calendar; the month counts from 1. */
export interface JalaliDate {
  year: number
  month: number
  day: number
}

const dayLength = 86_400_000
/** The first day of year 1 according to the cycle of 33 years, in days since 1970-01-01. */
const epoch = -492_268

/**
 * Leap years follow a cycle of 33 years. That is exact for the Persian years 1178 to 1501 (1799 to 2122 in the
 * Gregorian calendar). Outside them, a date can be one day off the observed calendar.
 */
export function isJalaliLeapYear(year: number): boolean {
  return modulo(25 * year + 11, 33) < 8
}

export function jalaliMonthLength(year: number, month: number): number {
  if (month <= 6) return 31
  return month <= 11 || isJalaliLeapYear(year) ? 30 : 29
}

/** Returns the Persian date of a moment in the device's time zone. */
export function toJalali(date: Date): JalaliDate {
  const day = Math.floor(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / dayLength)
  let year = date.getFullYear() - 621
  if (day < firstDay(year)) year--
  const dayOfYear = day - firstDay(year)
  const month = dayOfYear < 186 ? Math.floor(dayOfYear / 31) : 6 + Math.floor((dayOfYear - 186) / 30)
  return { year, month: month + 1, day: dayOfYear - daysBefore(month + 1) + 1 }
}

/** Returns the local midnight at which a Persian day begins. */
export function fromJalali({ year, month, day }: JalaliDate): Date {
  const utc = new Date((firstDay(year) + daysBefore(month) + day - 1) * dayLength)
  return new Date(utc.getUTCFullYear(), utc.getUTCMonth(), utc.getUTCDate())
}

/** The first day of a Persian year (1 Farvardin), in days since 1970-01-01. */
function firstDay(year: number): number {
  return epoch + 365 * (year - 1) + Math.floor((8 * year + 21) / 33)
}

/** The number of days in the year before this month. */
function daysBefore(month: number): number {
  return month <= 7 ? (month - 1) * 31 : 186 + (month - 7) * 30
}

function modulo(value: number, divisor: number): number {
  return ((value % divisor) + divisor) % divisor
}

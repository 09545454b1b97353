import type { Language } from '@/core/texts/language'
import { toJalali } from '@/platform/calendar/jalali_date'
import { localDigits } from './local_digits'

/** The day in local time, in the language's calendar and digits: "۱۴۰۳/۰۱/۰۵", "2024/03/24". */
export function toCalendarDate(date: Date, language: Language): string {
  if (language !== 'fa') return toStringDateViewFormat(date)
  const { year, month, day } = toJalali(date)
  return localDigits(`${year}/${twoDigits(month)}/${twoDigits(day)}`, language)
}

/** The Gregorian day, whatever the language: "2024/03/24". */
function toStringDateViewFormat(date: Date): string {
  return `${date.getFullYear()}/${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}`
}

/** The time of day after two spaces, which separate it from the text before it: "  ۰۹:۰۵", "  09:05". */
export function toSendDateTimeFormated(date: Date, language: Language): string {
  return localDigits(`  ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`, language)
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}

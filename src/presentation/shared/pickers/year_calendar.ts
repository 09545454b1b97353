import { formatNumber } from '@/core/formats/format_number'
import type { Language } from '@/core/texts/language'
import { deviceTime } from '@/platform/calendar/device_time'
import { calendarSystemOf } from './calendar_system'

/** The difference between a Gregorian year and the Persian year that contains its first of July. */
const jalaliOffset = 621

/** Converts years between the Gregorian calendar, in which they are stored, and the user's calendar. */
export class YearCalendar {
  private constructor(
    readonly isJalali: boolean,
    readonly currentYear: number,
  ) {}

  static of(language: Language, now = deviceTime()): YearCalendar {
    return new YearCalendar(language === 'fa', calendarSystemOf(language).read(now).year)
  }

  toDisplay(gregorianYear: number): number {
    return this.isJalali ? gregorianYear - jalaliOffset : gregorianYear
  }

  toGregorian(displayedYear: number): number {
    return this.isJalali ? displayedYear + jalaliOffset : displayedYear
  }

  label(gregorianYear: number): string {
    return formatNumber(this.toDisplay(gregorianYear), this.isJalali ? 'fa' : 'en')
  }
}

import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import { fromJalali, type JalaliDate, jalaliMonthLength, toJalali } from '@/platform/calendar/jalali_date'

/** A day in the user's calendar; the month counts from 1. */
export type CalendarDay = JalaliDate

/** The Persian or the Gregorian calendar. Its numbers are only for screens: values are always of type `Date`. */
export interface CalendarSystem {
  monthKeys: readonly TextKey[]
  read(date: Date): CalendarDay
  monthLength(year: number, month: number): number
  /** Local midnight of the day. */
  toDate(day: CalendarDay): Date
}

const jalali: CalendarSystem = {
  monthKeys: [
    'month.jalali.farvardin',
    'month.jalali.ordibehesht',
    'month.jalali.khordad',
    'month.jalali.tir',
    'month.jalali.mordad',
    'month.jalali.shahrivar',
    'month.jalali.mehr',
    'month.jalali.aban',
    'month.jalali.azar',
    'month.jalali.dey',
    'month.jalali.bahman',
    'month.jalali.esfand',
  ],
  read: toJalali,
  monthLength: jalaliMonthLength,
  toDate: fromJalali,
}

const gregorian: CalendarSystem = {
  monthKeys: [
    'month.gregorian.january',
    'month.gregorian.february',
    'month.gregorian.march',
    'month.gregorian.april',
    'month.gregorian.may',
    'month.gregorian.june',
    'month.gregorian.july',
    'month.gregorian.august',
    'month.gregorian.september',
    'month.gregorian.october',
    'month.gregorian.november',
    'month.gregorian.december',
  ],
  read: (date) => ({ year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() }),
  monthLength: (year, month) => new Date(year, month, 0).getDate(),
  toDate: ({ year, month, day }) => new Date(year, month - 1, day),
}

export function calendarSystemOf(language: Language): CalendarSystem {
  return language === 'fa' ? jalali : gregorian
}

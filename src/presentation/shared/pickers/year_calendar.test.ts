import { expect, it } from 'vitest'
import { toJalali } from '@/platform/calendar/jalali_date'
import { YearCalendar } from './year_calendar'

it('shows Gregorian years in the calendar of the language and reads them back', () => {
  const persian = YearCalendar.of('fa', new Date(2024, 1, 1))
  expect(persian.currentYear).toBe(1402)
  expect(persian.label(2024)).toBe('۱۴۰۳')
  expect(persian.toGregorian(1380)).toBe(2001)
  expect(YearCalendar.of('en').label(2024)).toBe('2024')
  for (let year = 1920; year < 2100; year++) {
    expect(persian.toDisplay(year)).toBe(toJalali(new Date(year, 6, 1)).year)
  }
})

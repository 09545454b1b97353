import { describe, expect, it } from 'vitest'
import type { Language } from '@/core/texts/language'
import { fromJalali, toJalali } from '@/platform/calendar/jalali_date'
import type { CalendarDay } from './calendar_system'
import { DateChoice } from './date_choice'

const limit = new Date(2024, 8, 26, 13, 45)
const jalali = (year: number, month: number, day: number) => fromJalali({ year, month, day })

it.each([
  ['fa', jalali(1402, 12, 1), 29],
  ['fa', jalali(1403, 12, 1), 30],
  ['fa', jalali(1402, 6, 1), 31],
  ['fa', null, 31],
  ['en', new Date(2024, 1, 1), 29],
  ['en', new Date(2023, 1, 1), 28],
] satisfies [Language, Date | null, number][])(
  'offers the days of the month (%s, %s: %i)',
  (language, value, days) => {
    expect(new DateChoice(language, value, limit).days).toEqual(Array.from({ length: days }, (_, i) => i + 1))
  },
)

it('offers the year of the limit and a hundred before it', () => {
  const { years } = new DateChoice('fa', null, limit)
  expect([years[0], years.at(-1), years.length]).toEqual([1403, 1303, 101])
})

describe('changing one part', () => {
  it.each([
    ['fa', jalali(1400, 1, 31), { month: 7 }, jalali(1400, 7, 30)],
    ['fa', jalali(1403, 12, 30), { year: 1402 }, jalali(1402, 12, 29)],
    ['en', new Date(2024, 1, 29), { year: 2023 }, new Date(2023, 1, 28)],
    ['en', new Date(2020, 4, 5, 17, 30), { day: 6 }, new Date(2020, 4, 6)],
    ['fa', null, { year: 1378 }, null],
    ['en', null, { year: 2023, month: 2, day: 29 }, new Date(2023, 1, 28)],
    // A year that is not offered stays when another part changes.
    ['en', new Date(1850, 0, 1), { month: 3 }, new Date(1850, 2, 1)],
  ] satisfies [Language, Date | null, Partial<CalendarDay>, Date | null][])(
    '%s: %s with %o is %s',
    (language, value, part, result) => {
      expect(new DateChoice(language, value, limit).with(part)).toEqual(result)
    },
  )
})

it('compares days with the limit, and shows the limit in the calendar of the language', () => {
  const choice = new DateChoice('fa', null, limit)
  expect(choice.isTooLate(new Date(2024, 8, 26))).toBe(false)
  expect(choice.isTooLate(new Date(2024, 8, 27))).toBe(true)
  expect(toJalali(limit)).toEqual({ year: 1403, month: 7, day: 5 })
  expect(choice.limitLabel).toBe('۱۴۰۳/۰۷/۰۵')
  expect(new DateChoice('en', null, limit).limitLabel).toBe('2024/09/26')
})

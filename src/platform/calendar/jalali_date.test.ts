import { expect, it } from 'vitest'
import { fromJalali, isJalaliLeapYear, jalaliMonthLength, toJalali } from './jalali_date'

it('agrees with `Intl` on each day of the years that screens can show', () => {
  const engine = new Intl.DateTimeFormat('en-u-ca-persian-nu-latn', {
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
  })
  const differing: string[] = []
  for (const date = new Date(1900, 0, 1); date.getFullYear() < 2110; date.setDate(date.getDate() + 1)) {
    const parts = Object.fromEntries(engine.formatToParts(date).map(({ type, value }) => [type, value]))
    const { year, month, day } = toJalali(date)
    const back = fromJalali({ year, month, day })
    const same =
      `${year}/${month}/${day}` === `${parts.year}/${parts.month}/${parts.day}` &&
      back.toDateString() === date.toDateString() &&
      day <= jalaliMonthLength(year, month)
    if (!same) differing.push(`${date.toDateString()}: ${year}/${month}/${day}`)
  }
  expect(differing).toEqual([])
})

it('knows leap years and month lengths', () => {
  expect([1399, 1402, 1403, 1404, 1408].map(isJalaliLeapYear)).toEqual([true, false, true, false, true])
  expect([1, 6, 7, 11, 12].map((month) => jalaliMonthLength(1402, month))).toEqual([31, 31, 30, 30, 29])
  expect(jalaliMonthLength(1403, 12)).toBe(30)
})

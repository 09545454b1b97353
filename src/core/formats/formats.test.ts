import { expect, it } from 'vitest'
import { toCalendarDate, toSendDateTimeFormated } from './format_date'
import { toClockString } from './format_duration'
import { formatNumber } from './format_number'
import { toFileSizeString } from './format_size'

it.each([
  { date: new Date(2024, 2, 24, 23, 59), persian: '۱۴۰۳/۰۱/۰۵', english: '2024/03/24' },
  { date: new Date(2025, 2, 20), persian: '۱۴۰۳/۱۲/۳۰', english: '2025/03/20' },
])('writes the day as $persian and $english', ({ date, persian, english }) => {
  expect(toCalendarDate(date, 'fa')).toBe(persian)
  expect(toCalendarDate(date, 'en')).toBe(english)
})

it('writes the hours and minutes of a message with two digits each', () => {
  const date = new Date(2024, 2, 24, 9, 5)
  expect([toSendDateTimeFormated(date, 'fa'), toSendDateTimeFormated(date, 'en')]).toEqual([
    '  ۰۹:۰۵',
    '  09:05',
  ])
})

it.each([
  { value: 1403, options: undefined, persian: '۱۴۰۳', english: '1403' },
  { value: 0.123_456, options: undefined, persian: '۰٫۱۲۳', english: '0.123' },
  { value: 12_345.5, options: { grouped: true }, persian: '۱۲٬۳۴۵٫۵', english: '12,345.5' },
  { value: 80, options: { decimals: 1 }, persian: '۸۰٫۰', english: '80.0' },
])('writes the number $value as $persian and $english', ({ value, options, persian, english }) => {
  expect(formatNumber(value, 'fa', options)).toBe(persian)
  expect(formatNumber(value, 'en', options)).toBe(english)
})

it.each([
  [-1, '00:00'],
  [65.9, '01:05'],
  [3725, '1:02:05'],
])('writes a length of %d seconds as %s', (seconds, text) => {
  expect(toClockString(seconds, 'en')).toBe(text)
})

it.each([
  [0, '--', '--'],
  [1023, '1023B', '۱۰۲۳B'],
  [1536, '2KB', '۲KB'],
  [5_500_000, '5.2MB', '۵٫۲MB'],
])('writes a size of %d bytes as %s and %s', (bytes, english, persian) => {
  expect([toFileSizeString(bytes, 'en'), toFileSizeString(bytes, 'fa')]).toEqual([english, persian])
})

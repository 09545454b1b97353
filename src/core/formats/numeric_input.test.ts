/*
 * Pins which typed texts count as numbers, in Persian, Arabic and Latin digits, and which give
 * null.
 */
import { expect, it } from 'vitest'
import { normalizeNumericInput, parseDecimal, parseGroupedWholeAmount } from './numeric_input'

it('reads Persian and Arabic digits and the Arabic decimal separator', () => {
  expect(normalizeNumericInput('۰۱۲۳۴۵۶۷۸۹ ٠١٢٣٤٥٦٧٨٩ ۷٫۵ kg')).toBe('0123456789 0123456789 7.5 kg')
})

// Twenty nines exceed the safe integer range, so the result is null instead of a rounded amount.
it.each([
  ['۱۲٬۳۴۵', 12345],
  ['12,345', 12345],
  [' ١٢ ٣٤٥ ', 12345],
  ['999999999999999', 999_999_999_999_999],
  ['99999999999999999999', null],
  ['', null],
  [null, null],
  ['-5', null],
  ['1.5', null],
  ['5 kg', null],
])('reads the whole amount %o as %o', (text, amount) => {
  expect(parseGroupedWholeAmount(text)).toBe(amount)
})

// "1,500" is ambiguous and refused, but "0,125" has no non-zero digit before the comma, so it can
// only be a decimal.
it.each([
  ['۷۲٫۵', 72.5],
  [' 72. ', 72],
  ['.5', 0.5],
  ['-1', -1],
  ['', null],
  ['12a', null],
  ['72,5', 72.5],
  ['۷۲،۵', 72.5],
  ['۷۲/۵', 72.5],
  ['0.125', 0.125],
  ['0,125', 0.125],
  ['1,500', null],
  ['10,500', null],
  ['1,2,5', null],
  ['0x10', null],
])('reads the number %o as %o', (text, value) => {
  expect(parseDecimal(text)).toBe(value)
})

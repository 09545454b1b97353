/*
 * Checks how the formatters rewrite an edit, with each state of a field written as one string in
 * which a bar marks the caret. `read` parses such a string and `write` builds it again from the
 * result, so one comparison covers both text and caret. The tables for amounts and codes also give
 * the state before the edit, and the other two start from an empty field.
 */
import { expect, it } from 'vitest'
import { CodeFormatter } from './code_formatter'
import type { EditingValue } from './input_formatter'
import { LowercaseAlphanumericFormatter } from './lowercase_alphanumeric_formatter'
import { NumberFormatter } from './number_formatter'
import { WholeAmountFormatter } from './whole_amount_formatter'

/** "12|3" is the text 123 with the caret before the 3. */
const read = (text: string): EditingValue => ({ text: text.replace('|', ''), caret: text.indexOf('|') })
/**
 * Undoes `read`: the text 123 with caret 2 becomes "12|3" again.
 */
const write = ({ text, caret }: EditingValue) => `${text.slice(0, caret)}|${text.slice(caret)}`

it.each([
  ['en', '1,234,56|', '1,234,567|', '1,234,567|'],
  ['en', '|', '۱۲۳۴|', '1,234|'],
  ['fa', '|', '1234567|', '۱٬۲۳۴٬۵۶۷|'],
  ['fa', '۱٬۲۳۴|', '۱٬۲۳۴٥|', '۱۲٬۳۴۵|'],
  ['en', '1,234,|567', '1,234,8|567', '12,348|,567'],
  ['en', '12|,345', '1|,345', '1|,345'],
  ['en', '1,|234', '1|234', '1|,234'],
  ['en', '|', '000012|', '12|'],
  ['en', '5|', '|', '|'],
  ['en', '12|', '12a|', '12|'],
  ['en', '1|2', '1.|2', '1|2'],
  ['en', '1,234,567,890,123|', '1,234,567,890,1234|', '1,234,567,890,123|'],
] as const)('groups amounts (%s): %s edited to %s becomes %s', (language, previous, next, result) => {
  // The last row has 14 digits, one too many, so the previous value comes back. In '1,234,8|567',
  // three digits follow the caret, which therefore lands before the separator in '12,348|,567'.
  const formatter = new WholeAmountFormatter(language, 13)
  expect(write(formatter.formatEditUpdate(read(previous), read(next)))).toBe(result)
})

it.each([
  ['Ali_Reza 99|', 'alireza99|'],
  ['Ålex|', 'lex|'],
  ['علی۹|', '|'],
  ['A-|b', 'a|b'],
])('keeps only a to z, in lower case, and 0 to 9 of %s', (typed, result) => {
  // The caret counts only what is kept before it: in 'A-|b' it moves from 2 to 1.
  expect(write(new LowercaseAlphanumericFormatter().formatEditUpdate(read('|'), read(typed)))).toBe(result)
})

it.each([
  ['|', '۱٢3 ۴-5|', '12345|'],
  ['123456|', '1234567|', '123456|'],
  ['12|456', '129|456', '129|456'],
  ['|', 'Code 123456, valid for 2 minutes|', '123456|'],
  ['111111|', '111111654321|', '654321|'],
  ['12|3456', '12654321|456', '654321|'],
])('keeps the digits of a one-time code: %s edited to %s becomes %s', (previous, next, result) => {
  // A seventh digit typed after a full code is dropped, while six digits that arrive at once after
  // it replace it.
  expect(write(new CodeFormatter(6).formatEditUpdate(read(previous), read(next)))).toBe(result)
})

it.each([
  ['en', '۷٫۵|', '7.5|'],
  ['fa', '7/5| kg', '۷٫۵|'],
  // The comma stays: while the user types, it can still be a decimal point or separate thousands.
  ['fa', '7,5|', '۷،۵|'],
  ['fa', '-2|0', '۲|۰'],
] as const)('writes a number in the digits of the language (%s): %s', (language, typed, result) => {
  // The previous value can be empty in each row, because this formatter ignores it.
  expect(write(new NumberFormatter(language).formatEditUpdate(read('|'), read(typed)))).toBe(result)
})

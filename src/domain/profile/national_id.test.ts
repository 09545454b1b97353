/*
 * Covers the checksum, the length and the ban on equal digits.
 */
import { expect, test } from 'vitest'
import { isNationalId } from './national_id'

// The first row's weighted sum is 101, which leaves 2 modulo 11, so the last digit must be 9.
test.each([
  ['0013542419', true],
  ['0013542410', false],
  ['1111111111', false],
  ['001354241', false],
  ['00135424190', false],
])('%s is a national ID: %s', (digits, isRight) => expect(isNationalId(digits)).toBe(isRight))

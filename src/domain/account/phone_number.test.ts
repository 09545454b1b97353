/*
 * Checks how the country code decides which national numbers are valid.
 */
import { expect, it } from 'vitest'
import { PhoneNumber } from './phone_number'

// +98 needs ten digits starting with 9; +90 accepts one or more digits.
it.each([
  ['+98', '9123456789', true],
  ['+98', '0123456789', false],
  ['+98', '912345678', false],
  ['+98', '91234567890', false],
  ['+90', '5', true],
  ['+90', '53 2', false],
  ['+90', '', false],
])('%s %s is valid: %s', (countryCode, number, isValid) => {
  expect(new PhoneNumber(countryCode, number).isValid).toBe(isValid)
})

/*
 * Checks which broken rule `NewPassword` reports, on both sides of each length limit.
 */
import { expect, it } from 'vitest'
import { NewPassword } from './new_password'

// Eight spaces are long enough, but blankness is tested first.
it.each([
  ['', 'warnings.password_required'],
  [' '.repeat(8), 'warnings.password_required'],
  ['1234567', 'errors.password_too_short'],
  ['12345678', null],
  ['x'.repeat(100), null],
  ['x'.repeat(101), 'errors.password_too_long'],
])('"%s" breaks the rule %s', (password, violationKey) => {
  expect(new NewPassword(password).violationKey).toBe(violationKey)
})

/*
 * Pairs passwords with the text key of the first rule they break, or null; `qwerty`, well known
 * but reported as too short, shows that the order of the rules matters.
 */
import { expect, it } from 'vitest'
import { BackupPassword } from './backup_password'

const predictable = 'label.backup_password_too_predictable'
const known = 'label.backup_password_well_known'
const uniform = 'label.backup_password_needs_variety'

// `1234567890` is no steady run, because 9 to 0 is a step of -9, so the list of well-known
// passwords catches it.
it.each([
  [' '.repeat(8), 'warnings.password_required'],
  ['qwerty', 'label.backup_password_min_length'],
  ['a1'.repeat(64), null],
  [`${'a1'.repeat(64)}a`, 'label.backup_password_too_long'],
  ['11111111', predictable],
  ['abcdefgh', predictable],
  ['87654321', predictable],
  ['1234567890', known],
  ['PassWord', known],
  ['aaaaaaaaa1', null],
  ['correcthorsebatt', uniform],
  ['رمزعبورمن', uniform],
  ['رمزعبور۱', null],
  // Each emoji has two code units, but all four are characters of the same class.
  ['😀😁😀😁', uniform],
  ['  secret1', null],
])('judges %j: %s', (password, violation) => {
  expect(new BackupPassword(password).violationKey).toBe(violation)
})

/*
 * Checks which differences between two errors change the fingerprint and which do not, and pins
 * one literal result.
 */
import { expect, it } from 'vitest'
import { fingerprintError } from './error_fingerprint'

const stack = 'at load (main.js:10:5)\n\nat start (main.js:2:1)'

it('is the same for repetitions that differ in numbers, addresses and quoted values', () => {
  // Both messages normalize to `chat # at # # missing`; case and the double space are evened out
  // too.
  const first = fingerprintError('StateError', 'Chat 12 at 0xAF "sara"  missing', stack)
  expect(fingerprintError('StateError', "chat 7 at 0x1 'ali' missing", stack.replace('10:5', '9:1'))).toBe(
    first,
  )
})

it('depends on the class, the message and the five innermost calls', () => {
  // After 4 equal frames the differing one is the fifth and counts; after 5 it is the sixth and is
  // cut off.
  const frames = (last: string, count: number) => `${'at f (a.js)\n'.repeat(count)}at ${last} (a.js)`
  const print = (last: string, count: number) => fingerprintError('E', 'bad', frames(last, count))
  expect(print('g', 4)).not.toBe(print('h', 4))
  expect(print('g', 5)).toBe(print('h', 5))
  expect(fingerprintError('E', 'worse', '')).not.toBe(fingerprintError('E', 'bad', ''))
})

it('stays the same from release to release', () => {
  expect(fingerprintError('State<Error>', 'Bad state 5 at 0x1F', 'at load (main.js:10:5)')).toBe(
    'StateError-72a661ab',
  )
  // A class name without word characters is stripped to nothing, so `Unknown` replaces it.
  expect(fingerprintError('<>', '', '')).toMatch(/^Unknown-[0-9a-f]{8}$/)
})

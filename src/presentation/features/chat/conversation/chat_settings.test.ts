import { expect, it } from 'vitest'
import { readTtl } from './chat_settings'

it.each([
  ['30', 30],
  ['312.50', null],
  ['0', null],
  ['-3', null],
  ['abc', null],
  ['', null],
  [undefined, null],
])('reads the stored timer %j as %j', (value, ttl) => {
  expect(readTtl(value)).toBe(ttl)
})

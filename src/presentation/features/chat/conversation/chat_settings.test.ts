import { expect, it } from 'vitest'
import { readScrollOffset, readTtl } from './chat_settings'

it.each([
  ['30', 30, 30],
  ['312.50', null, 312.5],
  ['0', null, 0],
  ['-3', null, null],
  ['abc', null, null],
  ['', null, null],
  ['Infinity', null, null],
  [undefined, null, null],
])('a stored %j is a timer of %j and an offset of %j', (value, ttl, offset) => {
  expect([readTtl(value), readScrollOffset(value)]).toEqual([ttl, offset])
})

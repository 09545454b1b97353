/*
 * Checks the limits of a program close to their edges, often with the last value that fits beside
 * the first that does not. Trees are generated from counts, and pasted texts need not be valid
 * JSON, as they are only scanned. A tight limit is compared as its name and use, with an
 * exclamation mark once it is exceeded.
 */
import { expect, it } from 'vitest'
import {
  findFaultOfPastedProgram,
  findTightLimit,
  fitsProgramBytes,
  fitsProgramLimits,
  isExceeded,
} from './program_limits'
import { block, row, section, session, set } from './test/sample_program'

const many = <T>(count: number, make: (place: string) => T) =>
  Array.from({ length: count }, (_, place) => make(String(place)))
const rows = (count: number) => many(count, (id) => row(id))
const rounds = (roundsCount: number, ...sets: ReturnType<typeof set>[]) => [
  session('s', section('a', {}, block('b', { roundsCount }, ...sets))),
]

// The program counts as a part, so 1999 empty sessions make 2000. Stages are rows times rounds, so
// one more row in 100 rounds adds 100.
it.each([
  ['nothing yet', [], true],
  ['2000 parts, the program included', many(1999, session), true],
  ['one part more', many(2000, session), false],
  ['100 children', [session('s', ...many(100, (id) => section(id, {})))], true],
  ['101 children', [session('s', ...many(101, (id) => section(id, {})))], false],
  ['no round', rounds(0, set('x', row('r'))), false],
  ['101 rounds', rounds(101, set('x', row('r'))), false],
  ['10,000 stages', rounds(100, set('x', ...rows(100))), true],
  ['one row more in each round', rounds(100, set('x', ...rows(100)), set('y', row('r'))), false],
])('decides whether a program fits the limits: %s', (_, sessions, fits) => {
  expect(fitsProgramLimits(sessions)).toBe(fits)
})

// 1,799 of 2,000 parts is 89.95 %, just under the 90 % that count as tight. The notes have 1500 x
// 700 = 1,050,000 characters, enough for their bytes to be counted.
it.each<[string, ReturnType<typeof rounds>, string | null]>([
  ['1,799 parts', many(1798, session), null],
  ['1,800 parts', many(1799, session), 'parts: 1800'],
  ['too many parts', many(2000, session), 'parts: 2001!'],
  ['most stages', rounds(91, set('x', ...rows(100))), 'stagesInSession: 9100'],
  [
    'long notes',
    rounds(1, set('x', ...many(1500, (id) => row(id, { notes: 'س'.repeat(700) })))),
    'bytes: 2435599!',
  ],
])('finds the limit that is nearly reached or exceeded: %s', (_, sessions, expected) => {
  const use = findTightLimit(sessions)
  expect(use && `${use.limit}: ${use.used}${isExceeded(use) ? '!' : ''}`).toBe(expected)
})

it('counts bytes, not letters', () => {
  const half = 1024 * 1024
  expect([fitsProgramBytes('س'.repeat(half)), fitsProgramBytes(`${'س'.repeat(half)}a`)]).toEqual([
    true,
    false,
  ])
})

// An escaped quote does not end a string, so brackets after it do not count. The last text passes
// the size check with about 1.8 million characters, and its 33 brackets are reached only after the
// long string.
it.each([
  ['[{"a": [1, {"b": 2}]}]', null],
  ['['.repeat(32), null],
  ['['.repeat(33), 'depth'],
  [`"${'['.repeat(40)}"`, null],
  [`"\\"${'['.repeat(40)}`, null],
  ['{}'.repeat(2000), null],
  ['{}'.repeat(2001), 'budget'],
  ['a'.repeat(2 * 1024 * 1024 + 1), 'size'],
  [`"${'a\\n'.repeat(600_000)}" ${'['.repeat(33)}`, 'depth'],
])('decides whether a pasted text may be parsed: %#', (text, fault) => {
  expect(findFaultOfPastedProgram(text)).toBe(fault)
})

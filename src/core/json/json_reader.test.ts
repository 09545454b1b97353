/*
 * Runs the JSON readers, and the page and day readers built on them, against raw values and the
 * results they must give. A table row names a reader and lists pairs of input and result, which
 * one shared test body works through. Separate tests cover fallbacks, the wording of errors, and
 * the conversion between local and UTC days.
 */
import { expect, it } from 'vitest'
import { calendarDay, calendarDayToJson, localDay, utcDay } from './calendar_day'
import {
  anyInteger,
  anyNumber,
  anyText,
  boolean,
  bytes,
  dateTime,
  enveloped,
  envelopedList,
  filledText,
  integer,
  isTrue,
  type JsonReader,
  list,
  looseList,
  mapOf,
  number,
  object,
  objectInEitherCase,
  orNull,
  parseJson,
  readable,
  text,
} from './json_reader'
import { numberedPage, page } from './page'

/**
 * A unique symbol, because null and false are valid results of some readers and could not stand
 * for an error.
 */
const refused = Symbol('refused')
const id = object((field) => field('id', text))

// Similar readers differ in what they tolerate: for a list holding `{ id: 1 }`, `readable` drops
// the item, while `looseList` refuses the whole list. In either-case objects only the first letter
// may vary, so "Id" is found when "id" is null, but "ID" is not. A missing `hasMore` lets `page`
// continue if there is a cursor, but ends a `numberedPage`.
it.each<[what: string, JsonReader<unknown>, ...cases: [value: unknown, result: unknown][]]>([
  ['text', text, ['a', 'a'], ['', ''], [1, refused], [null, refused]],
  ['anyText', anyText, ['a', 'a'], [12, '12'], [false, 'false'], [{ a: 1 }, '{"a":1}'], [null, refused]],
  ['number', number, [1.5, 1.5], ['1.5', refused]],
  ['integer', integer, [-1.5, -1], ['1', refused]],
  ['anyNumber', anyNumber, [1.5, 1.5], [' 72.5', 72.5], ['1e3', 1000], ['', refused], ['1,5', refused]],
  ['anyInteger', anyInteger, [3.9, 3], ['-3', -3], ['3.9', refused], [true, refused]],
  ['boolean', boolean, [false, false], ['true', refused], [0, refused]],
  ['isTrue', isTrue, [true, true], ['true', false], [undefined, false]],
  ['bytes', bytes, ['AQI=', new Uint8Array([1, 2])], ['*', refused], [1, refused]],
  [
    'dateTime',
    dateTime,
    ['2025-01-02T03:04:05Z', new Date('2025-01-02T03:04:05Z')],
    ['2025-01-02 03:04:05.1234567+03:30', new Date('2025-01-01T23:34:05.123Z')],
    ['2025-01-02T03:04', new Date(2025, 0, 2, 3, 4)],
    ['2025-01-02', new Date(2025, 0, 2)],
    ['2025-13-02', refused],
    ['May 5', refused],
    [5, refused],
  ],
  ['calendarDay', calendarDay, ['1990-05-17T00:00:00Z', new Date(1990, 4, 17)], ['17.5.1990', refused]],
  ['list', list(text), [['a'], ['a']], [[], []], [['a', 1], refused], [{ 0: 'a' }, refused]],
  ['mapOf', mapOf(text), [{ fa: 'a' }, { fa: 'a' }], [{ fa: 1 }, refused], [[], refused]],
  ['object', id, [{ id: 'a' }, 'a'], [{}, refused], [null, refused], [['id'], refused]],
  [
    'enveloped',
    enveloped(id, 'data', 'result'),
    [{ id: 'a' }, 'a'],
    [{ data: [1], result: { id: 'a' } }, 'a'],
    [{ data: { id: 'a' }, id: 'b' }, 'a'],
  ],
  ['orNull', orNull(text), ['a', 'a'], [1, null]],
  ['filledText', filledText, [' a ', 'a'], ['  ', null], [7, '7'], [null, refused]],
  [
    'objectInEitherCase',
    objectInEitherCase((field) => [field('id', text), field('names', mapOf(text), {})]),
    [{ id: 'a' }, ['a', {}]],
    [{ Id: 'a', id: null, Names: { fa: 'x', Fa: 'y' } }, ['a', { fa: 'x', Fa: 'y' }]],
    [{ ID: 'a' }, refused],
  ],
  ['readable', readable(id), [[{ id: 'a' }, { id: 1 }, 7], ['a']], [{}, refused]],
  ['looseList', looseList(id), [[{ id: 'a' }, 7, null], ['a']], [{}, []], [[{ id: 1 }], refused]],
  [
    'envelopedList',
    envelopedList(list(text), 'data', 'items'),
    [['a'], ['a']],
    [{ data: {}, items: ['a'] }, ['a']],
    [{ result: ['a'] }, refused],
  ],
  [
    'page',
    page(id),
    [
      { items: [{ id: 'a' }], nextCursor: 'c', hasMore: true },
      { items: ['a'], next: 'c' },
    ],
    [
      { items: [], nextCursor: 'c', hasMore: false },
      { items: [], next: null },
    ],
    [{ hasMore: true }, { items: [], next: null }],
    [{ NextCursor: 'c' }, { items: [], next: 'c' }],
  ],
  [
    'numberedPage',
    numberedPage(id, 2),
    [{ hasMore: true }, { items: [], next: 3 }],
    [{}, { items: [], next: null }],
  ],
])('%s', (_, read, ...cases) => {
  for (const [value, result] of cases) {
    // Compares the name of the error, so a `TypeError` from a careless reader does not pass as a
    // refusal.
    if (result === refused)
      expect(() => read(value, 'key')).toThrow(expect.objectContaining({ name: 'FormatException' }))
    else expect(read(value, 'key')).toEqual(result)
  }
})

it('uses the fallback for a member that is missing or null, but not for one of the wrong type', () => {
  const read = object((field) => field('name', text, 'nobody'))
  // An empty text is a value, so it does not trigger the fallback.
  expect([read({}), read({ name: null }), read({ name: '' })]).toEqual(['nobody', 'nobody', ''])
  expect(() => read({ name: 1 })).toThrow("name doesn't contain a text")
})

it('names the invalid member in the error, but never its value', () => {
  const read = object((field) => field('items', list(object((item) => item('lastLoginAt', dateTime)))))
  // The list hands its own name "items" to the object, but a member is read under its own key, so
  // the error names the innermost one. The anchors make sure that nothing follows, such as the
  // value.
  expect(() => read({ items: [{ lastLoginAt: 'secret' }] })).toThrow(/^lastLoginAt doesn't contain a date$/)
  // The text is not JSON, so the reader gets `undefined`, and without a name the message says
  // "Value".
  expect(() => parseJson('secret', read)).toThrow(/^Value doesn't contain valid JSON object$/)
})

it('writes a local date as midnight in UTC', () => {
  // One minute before local midnight, the day must still be the 17th, whatever the time zone of
  // the machine.
  expect(calendarDayToJson(new Date(1990, 4, 17, 23, 59))).toBe('1990-05-17T00:00:00.000Z')
})

it('returns the date in local time or in UTC', () => {
  const lateEvening = new Date(2024, 2, 5, 23, 30)
  expect(localDay(lateEvening)).toBe('2024-03-05')
  // 23:30 at +03:30 is 20:00 in UTC, on the same day; 02:30 is 23:00 on the day before.
  expect(utcDay(new Date('2024-03-05T23:30:00+03:30'))).toBe('2024-03-05')
  expect(utcDay(new Date('2024-03-05T02:30:00+03:30'))).toBe('2024-03-04')
})

/*
 * Names that differ only in Persian or Arabic letter forms, capitals or spacing must count as
 * equal, in searches as well as in the check for taken names.
 */
import { expect, it } from 'vitest'
import { isNameTaken, normalizeMovementName, searchByName } from './movement_name'

it.each([
  ['  Bench   PRESS ', 'bench press'],
  ['پرس سينه', 'پرس سینه'],
  ['كول', 'کول'],
  ['نیم\u200cخیز', 'نیم\u200cخیز'],
  [' \t', ''],
])('normalizes %j to %j', (name, normal) => {
  expect(normalizeMovementName(name)).toBe(normal)
})

it('finds movements by any part of their names', () => {
  const [squat, press] = [{ name: 'اسکات' }, { name: 'پرس سینه' }] as const
  expect(searchByName([squat, press], 'سينه ')).toEqual([press])
  expect(searchByName([squat, press], ' ')).toEqual([squat, press])
  expect(isNameTaken('اسكات ', [squat, press])).toBe(true)
  // Part of a name is a search hit, but only a whole name is taken.
  expect(isNameTaken('اسک', [squat, press])).toBe(false)
})

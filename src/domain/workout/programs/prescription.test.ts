/*
 * Covers how a percentage load becomes kilograms, and how numbers that a row's types or a
 * program's schedule do not use are dropped before saving. The rows and sessions come from shared
 * sample builders, so each case states only the fields that matter to it.
 */
import { expect, it } from 'vitest'
import { resolveLoad, withoutHiddenNumbers } from './prescription'
import { row, session } from './test/sample_program'
import { contentToSave } from './workout_program'

const basis = {
  bodyWeightKg: 80,
  oneRepMaxes: new Map([
    ['squat', 102],
    ['press', 101],
    ['row', 0],
  ]),
}

// Results are rounded to 0.1 kg: 72.5 % of 101 is 73.225, which becomes 73.2. A maximum of 0
// counts as missing, just like an absent one, whereas a null percentage gives no weight but
// reports nothing missing.
it.each([
  ['percentage1rm', 75, 'squat', { weightKg: 76.5, missing: null }],
  ['percentage1rm', 72.5, 'press', { weightKg: 73.2, missing: null }],
  ['percentage1rm', null, 'squat', { weightKg: null, missing: null }],
  ['percentage1rm', 75, 'row', { weightKg: null, missing: 'oneRepMax' }],
  ['percentage1rm', 75, 'other', { weightKg: null, missing: 'oneRepMax' }],
  ['bodyweight_percentage', 50, 'squat', { weightKg: 40, missing: null }],
  ['fixed', 50, 'squat', { weightKg: null, missing: null }],
])('calculates the load for %s %s of %s', (loadType, loadValue, movementId, load) => {
  expect(resolveLoad(row('r', { loadType, loadValue, movementId }), basis)).toEqual(load)
})

it('reports a missing body weight', () => {
  const pullUp = row('r', { loadType: 'bodyweight_percentage', loadValue: 50 })
  expect(resolveLoad(pullUp, { ...basis, bodyWeightKg: null }).missing).toBe('bodyWeight')
})

const all = { targetValue: 1, targetRepMin: 2, targetRepMax: 3, loadValue: 4 }
const none = { targetValue: null, targetRepMin: null, targetRepMax: null, loadValue: null }

// Target types match regardless of capitals, so "AMRAP" loses its numbers. Unknown types keep all
// of them, because nothing tells which ones they use.
it.each([
  ['reps', 'fixed', { ...none, targetValue: 1, loadValue: 4 }],
  ['repRange', 'none', { ...none, targetRepMin: 2, targetRepMax: 3 }],
  ['AMRAP', 'bodyweight', none],
  ['tomorrow', 'tomorrow', all],
])('removes the numbers that the types %s and %s do not use', (targetType, loadType, left) => {
  expect(withoutHiddenNumbers(row('r', { targetType, loadType, ...all }))).toMatchObject(left)
})

// The numbers stand for interval days, repeat weeks, rotation count and the session's day, in this
// order.
it.each([
  ['Flexible', [null, null, null, null]],
  ['Weekly', [null, 8, null, 1]],
  ['Interval', [3, 8, null, null]],
  ['Rotating', [null, null, 5, null]],
])('saves only what a schedule of the type %s uses', (scheduleType, numbers) => {
  const saved = contentToSave({
    name: ' Strength ',
    description: '',
    scheduleType,
    intervalDays: 3,
    repeatWeeks: 8,
    rotationCount: 5,
    sessions: [{ ...session('s'), dayOfWeek: 1, orderIndex: 4 }],
  })
  expect([saved.intervalDays, saved.repeatWeeks, saved.rotationCount, saved.sessions[0]?.dayOfWeek]).toEqual(
    numbers,
  )
  // The session takes over the program's schedule type, and its index 4 becomes its position in
  // the list, 0.
  expect(saved).toMatchObject({ name: 'Strength', sessions: [{ scheduleType, orderIndex: 0 }] })
})

import { expect, it } from 'vitest'
import { block, row, section, session, set } from '../programs/test/sample_program'
import { planExecution } from './execution_plan'
import {
  atTime,
  phaseOf,
  type RunPosition,
  restSecondsLeft,
  startPosition,
  withGroupBegun,
  withPauseToggled,
  withRestExtended,
  withRestSkipped,
  withStageDone,
  withStageFocused,
} from './run_position'
import { readStoredPosition, storePosition } from './stored_position'

const plan = planExecution(
  session(
    's',
    section(
      'm',
      {},
      block(
        'b',
        { roundsCount: 2, restAfterRoundSeconds: 60, restAfterGroupSeconds: 90 },
        set('x', row('a')),
      ),
      block('c', {}, set('y', row('d'))),
    ),
  ),
  null,
)
const after = (completed: number) => ({ plan, completed })
const start = Date.parse('2025-03-01T10:00:00Z')
const second = (seconds: number) => start + seconds * 1000

it('leads through a session: prepare, do, rest, do, rest, prepare, do, finish', () => {
  const phases: string[] = []
  const note = (position: RunPosition, completed: number, now: number) => {
    phases.push(phaseOf(position, after(completed), now))
    return position
  }
  let position = note(startPosition, 0, start)
  position = note(withGroupBegun(position, after(0), start), 0, start)
  position = note(withStageDone(position, after(1), start), 1, start)
  position = note(atTime(position, second(60)), 1, second(60))
  position = note(withStageDone(position, after(2), second(70)), 2, second(70))
  expect(restSecondsLeft(position, second(70))).toBe(90)
  position = note(atTime(position, second(160)), 2, second(160))
  position = note(withGroupBegun(position, after(2), second(160)), 2, second(160))
  note(withStageDone(position, after(3), second(170)), 3, second(170))
  expect(phases).toEqual(['preparing', 'ready', 'resting', 'ready', 'resting', 'preparing', 'ready', 'done'])
})

it('skips the time to prepare for a new group together with the rest before it', () => {
  const resting = withStageDone({ ...startPosition, begunGroup: '0:0' }, after(2), start)
  expect(phaseOf(withRestSkipped(resting, after(2), second(5)), after(2), second(5))).toBe('ready')
})

it('opens finished stages again, but not while resting', () => {
  const begun: RunPosition = { ...startPosition, begunGroup: '0:0' }
  const back = withStageFocused(begun, after(1), 0, start)
  expect(phaseOf(back, after(1), start)).toBe('reviewing')
  expect(withStageFocused(back, after(1), 1, start)).toEqual(begun)
  expect(withStageFocused(begun, after(1), 2, start)).toBe(begun)
  const resting = withStageDone(begun, after(1), start)
  expect(withStageFocused(resting, after(1), 0, second(1))).toBe(resting)
})

it('counts whole seconds down to a deadline and rounds up', () => {
  const rest = withStageDone(startPosition, after(2), start)
  expect([0, 0.5, 89.2, 90, 500].map((time) => restSecondsLeft(rest, second(time)))).toEqual([
    90, 90, 1, 0, 0,
  ])
  expect(atTime(rest, second(89))).toBe(rest)
  expect(restSecondsLeft(withRestExtended(rest, second(87)), second(87))).toBe(13)
  expect(withRestExtended(rest, second(90)).rest).toBeNull()
})

it('goes on after a pause with as much rest as was left', () => {
  const paused = withPauseToggled(withStageDone(startPosition, after(1), start), second(18))
  expect(restSecondsLeft(paused, second(300))).toBe(42)
  expect(withRestSkipped(paused, after(1), second(300))).toBe(paused)
  expect(restSecondsLeft(withRestExtended(paused, second(300)), second(300))).toBe(52)
  const resumed = withPauseToggled(paused, second(318))
  expect([318, 360].map((time) => restSecondsLeft(resumed, second(time)))).toEqual([42, 0])
})

it('never rests longer than the full length of the rest, even if the clock was set back', () => {
  const rest = withStageDone(startPosition, after(1), start)
  const yearAgo = start - 365 * 86_400_000
  expect(restSecondsLeft(rest, yearAgo)).toBe(60)
  expect(restSecondsLeft(atTime(rest, yearAgo), yearAgo + 45_000)).toBe(15)
})

it('restores every kind of position from its stored text', () => {
  const begun = withGroupBegun(startPosition, after(0), start)
  const resting = withStageDone(begun, after(1), start)
  const positions: RunPosition[] = [
    begun,
    resting,
    withPauseToggled(resting, second(10)),
    withStageFocused(begun, after(1), 0, start),
  ]
  for (const position of positions) {
    const stored = storePosition(position, after(1), second(10))
    expect(readStoredPosition(stored, after(1), second(10))).toEqual(position)
  }
})

const saved = (values: object) =>
  JSON.stringify({
    startedGroup: '0:0',
    focusedRow: 'a:2',
    awaitingStep: false,
    paused: false,
    remaining: 60,
    restTotal: 60,
    restUntil: '2025-03-01T10:01:00.000Z',
    restLabel: 'workout.session.rest_round',
    rests: [
      [30, 'workout.section.rest'],
      [0, 'workout.section.rest'],
    ],
    ...values,
  })

it('goes through queued rests while the application is closed', () => {
  const at = (time: number) => readStoredPosition(saved({}), after(1), second(time))
  expect(at(70)).toMatchObject({ rest: { label: 'workout.section.rest', until: second(90) }, nextRests: [] })
  expect(at(120)).toMatchObject({ rest: null, begunGroup: '0:0' })
})

it.each([
  ['not JSON', '{', null],
  ['a rest without a deadline', saved({ restUntil: null }), null],
  ['an unreadable deadline', saved({ restUntil: 'soon' }), null],
  ['a negative rest', saved({ remaining: -1 }), null],
  ['a wrong type', saved({ rests: [['30', 'a']] }), null],
  [
    'a pause with a deadline',
    saved({ paused: true, remaining: 42 }),
    { pausedAt: start, rest: { until: second(42) } },
  ],
  ['a stage that is not there', saved({ focusedRow: 'gone:1' }), { reviewed: null }],
])('reads a stored text with %s', (_, stored, position) => {
  const read = readStoredPosition(stored, after(1), start)
  if (position === null) expect(read).toBeNull()
  else expect(read).toMatchObject(position)
})

import { expect, it } from 'vitest'
import { type ClockReading, settleTimes } from './run_times'

const hour = 3_600_000
const at = (time: number) => Date.UTC(2025, 2, 3) + time * hour

interface Story {
  /** By how many hours the device's clock is wrong at these times. At noon, the service sends its own time. */
  readonly wrong: readonly [atNoon: number, atStart: number, atEnd: number, atSending: number]
  /** The phone sleeps for half of the time, or the application is restarted between the readings. */
  readonly but?: 'asleep' | 'restarted'
}

const byDays = {
  'is right': [0, 0, 0, 0],
  'is behind': [-48, -48, -48, -48],
  'is ahead': [48, 48, 48, 48],
  'is behind since noon': [0, -48, -48, -48],
  'is ahead since noon': [0, 48, 48, 48],
  'was behind, and put right before it': [-48, 0, 0, 0],
  'was ahead, and put right before it': [48, 0, 0, 0],
  'is behind, and put right on the way': [-48, -48, 0, 0],
  'is ahead, and put right on the way': [48, 48, 0, 0],
  'is set back on the way': [0, 0, -48, -48],
  'is set forward on the way': [0, 0, 48, 48],
  'is behind, and put right afterwards': [-48, -48, -48, 0],
  'is ahead, and put right afterwards': [48, 48, 48, 0],
} as const satisfies Record<string, Story['wrong']>

// These changes can only be corrected with the help of the monotonic clock.
const byAnHour = {
  'is wrong for a while that the service never hears of': [0, -48, -24, 0],
  'was an hour behind, and put right before it': [-1, 0, 0, 0],
  'is an hour ahead, and put right on the way': [1, 1, 0, 0],
  'is an hour behind, and put right on the way': [-1, -1, 0, 0],
  'is an hour ahead, and put right afterwards': [1, 1, 1, 0],
} as const satisfies Record<string, Story['wrong']>

it.each<[what: string, story: Story]>([
  ...Object.entries({ ...byDays, ...byAnHour }).map(([what, wrong]): [string, Story] => [what, { wrong }]),
  ...Object.entries(byDays).flatMap(([what, wrong]) =>
    (['asleep', 'restarted'] as const).map((but): [string, Story] => [`${what}, ${but}`, { wrong, but }]),
  ),
])("keeps the start and the length of a workout when the phone's date %s", (_, { wrong, but }) => {
  const [atNoon, atStart, atEnd, atSending] = wrong
  const read = (time: number, wrongHours: number): ClockReading => ({
    device: at(time + wrongHours),
    counted: but === 'asleep' ? at(time / 2) : at(time),
    startId: but === 'restarted' ? String(time) : '',
    ahead: -atNoon * hour,
    toldAt: at(12),
  })
  const now = { ...read(22, atSending), ahead: -atSending * hour, toldAt: at(22) }
  expect(settleTimes({ start: read(18, atStart), end: read(19.5, atEnd) }, now)).toEqual({
    startedAt: new Date(at(18)),
    completedAt: new Date(at(19.5)),
  })
})

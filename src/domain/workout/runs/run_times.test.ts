import { expect, it } from 'vitest'
import { settleTimes } from './run_times'

const day = 86_400_000
const at = (hour: number) => Date.UTC(2025, 2, 3, hour)

// By so many days the device's date is wrong: at noon, when the service told the time, and at the start, the end and the
// sending of a workout from 18 to 19 o'clock.
it.each<{ what: string; wrong: [number, number, number, number] }>([
  { what: 'is right', wrong: [0, 0, 0, 0] },
  { what: 'is behind', wrong: [-2, -2, -2, -2] },
  { what: 'is ahead', wrong: [2, 2, 2, 2] },
  { what: 'is behind since noon', wrong: [0, -2, -2, -2] },
  { what: 'is ahead since noon', wrong: [0, 2, 2, 2] },
  { what: 'is behind, and put right on the way', wrong: [-2, -2, 0, 0] },
  { what: 'is ahead, and put right on the way', wrong: [2, 2, 0, 0] },
  { what: 'is an hour ahead, and put right on the way', wrong: [1 / 24, 1 / 24, 0, 0] },
  { what: 'is an hour behind, and put right on the way', wrong: [-1 / 24, -1 / 24, 0, 0] },
  { what: 'is set back on the way', wrong: [0, 0, -2, -2] },
  { what: 'is set forward on the way', wrong: [0, 0, 2, 2] },
  { what: 'is behind, and put right afterwards', wrong: [-2, -2, -2, 0] },
  { what: 'is ahead, and put right afterwards', wrong: [2, 2, 2, 0] },
  { what: 'is wrong for a while that the service never hears of', wrong: [0, -2, -1, 0] },
])("a workout stands where it was, and is as long, when the device's date $what", ({ wrong }) => {
  const [atNoon, ...later] = wrong
  const read = (hour: number, daysWrong = 0) => ({
    device: at(hour) + daysWrong * day,
    secure: at(hour),
    ahead: -atNoon * day,
    toldAt: at(12),
  })
  const now = { ...read(22, later[2]), ahead: -later[2] * day, toldAt: at(22) }
  expect(settleTimes({ start: read(18, later[0]), end: read(19, later[1]) }, now)).toEqual({
    startedAt: new Date(at(18)),
    completedAt: new Date(at(19)),
  })
})

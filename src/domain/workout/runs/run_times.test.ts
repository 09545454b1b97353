import { expect, it } from 'vitest'
import { timesPutRight } from './run_times'

const at = (time: string) => new Date(`2025-03-${time}:00Z`)

it.each<{ what: string; run: [string, string]; device: string; right: [string, string] | null }>([
  { what: 'is ahead', run: ['03T18:00', '03T19:00'], device: '03T22:00', right: ['01T18:00', '01T19:00'] },
  {
    what: 'is right again',
    run: ['03T18:00', '03T19:00'],
    device: '01T22:00',
    right: ['01T21:00', '01T22:00'],
  },
  {
    what: 'was moved on the way',
    run: ['01T18:00', '03T19:00'],
    device: '03T22:00',
    right: ['01T18:00', '01T19:00'],
  },
  {
    what: 'was moved twice',
    run: ['01T18:00', '03T19:00'],
    device: '05T22:00',
    right: ['01T18:00', '01T18:00'],
  },
  { what: 'was right', run: ['01T18:00', '01T19:00'], device: '01T22:00', right: null },
])("puts the times of a run right when the device's clock $what", ({ run, device, right }) => {
  const [startedAt, completedAt] = [at(run[0]), at(run[1])]
  expect(timesPutRight({ startedAt, completedAt }, { device: at(device), service: at('01T22:00') })).toEqual(
    right && { startedAt: at(right[0]), completedAt: at(right[1]) },
  )
})

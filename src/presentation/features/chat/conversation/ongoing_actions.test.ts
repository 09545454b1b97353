import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { OngoingActions, shouldTell } from './ongoing_actions'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

function setUp() {
  const told: string[] = []
  const start = performance.now()
  const action = async (_: string, type: string) => {
    told.push(`${Math.round((performance.now() - start) / 1000)} ${type}`)
  }
  let close = () => {}
  const chat = {
    conversation: { accountId: 'me', peerId: 'peer' },
    own: (resource: unknown) => {
      if (typeof resource === 'function') close = () => resource()
    },
  }
  return { told, actions: new OngoingActions(chat, { requests: { action } }), close: () => close() }
}

it('repeats "typing" while the user types, reports other actions in its place, and ends by itself', () => {
  const { told, actions } = setUp()
  for (let second = 0; second < 5; second++) {
    actions.type()
    vi.advanceTimersByTime(1_000)
  }
  const endImage = actions.begin('image')
  const endVideo = actions.begin('video')
  endVideo()
  endImage()
  vi.advanceTimersByTime(10_000)
  expect(told).toEqual([
    '0 typing',
    '2 typing',
    '4 typing',
    '5 image',
    '5 video',
    '5 image',
    '5 typing',
    '7 typing',
    '8 stop',
  ])
})

it('reports the end of all actions when the user leaves the chat', () => {
  const { told, actions, close } = setUp()
  actions.type()
  actions.begin('audio')
  close()
  vi.advanceTimersByTime(10_000)
  expect(told).toEqual(['0 typing', '0 audio', '0 stop'])
})

it.each([
  ['stop', null, 0, false],
  ['stop', 'typing', 3_999, true],
  ['stop', 'typing', 4_000, false],
  ['stop', 'stop', 1, false],
  ['typing', 'typing', 1_999, false],
  ['typing', 'typing', 2_000, true],
  ['typing', 'stop', 1, true],
  ['image', 'typing', 1, true],
] as const)('reports "%s" after "%s", %i ms ago: %s', (type, before, ago, expected) => {
  expect(shouldTell(type, before && { type: before, at: 100 }, 100 + ago)).toBe(expected)
})

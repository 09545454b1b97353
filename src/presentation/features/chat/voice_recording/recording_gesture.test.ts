import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SampleChat } from '../test/sample_chat'
import { RecordingGesture, recordedTime } from './recording_gesture'
import { formatRecordedTime } from './release'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const started = ['startRecording']
const cancelled = ['cancelRecording']

function setUp() {
  const chat = new SampleChat()
  const gesture = new RecordingGesture(chat)
  const said: string[] = []
  gesture.effects.subscribe((effect) => said.push(effect))
  return { chat, gesture, said }
}

it.each([
  [2.55, { x: -59, y: -39 }, 'idle', [started, ['sendRecording']]],
  [2.55, { x: -61, y: 0 }, 'idle', [started, cancelled]],
  [2.55, { x: -70, y: -50 }, 'locked', [started]],
  [0.5, { x: 0, y: 0 }, 'idle', [started, cancelled]],
  [0.1, { x: 0, y: 0 }, 'idle', []],
])('handles a button that is held for %d s and released at %j', (seconds, offset, stage, asked) => {
  const { chat, gesture, said } = setUp()
  gesture.press(1)
  vi.advanceTimersByTime(seconds * 1000)
  gesture.move(1, offset)
  gesture.release(1)
  vi.advanceTimersByTime(1000)
  expect([gesture.state.stage, chat.asked]).toEqual([stage, asked])
  const reason = seconds < 0.2 ? 'chat.hold_to_record' : 'chat.recording_too_short'
  expect(said).toEqual(seconds < 1 ? [reason] : [])
})

it('ignores other fingers on the microphone: they neither start nor end a recording', () => {
  const { chat, gesture } = setUp()
  const tapWithTwo = () => {
    for (const finger of [1, 2]) gesture.press(finger)
    for (const finger of [1, 2]) gesture.release(finger)
    vi.advanceTimersByTime(1000)
  }
  tapWithTwo()
  expect(chat.asked).toEqual([])
  gesture.press(3)
  vi.advanceTimersByTime(2000)
  tapWithTwo()
  gesture.move(2, { x: -70, y: 0 })
  expect(chat.asked).toEqual([started])
  gesture.release(3)
  expect(chat.asked).toEqual([started, ['sendRecording']])
})

it('cancels a locked recording when the user slides it away or leaves the chat', () => {
  const { chat, gesture } = setUp()
  gesture.start('locked')
  gesture.slide(-50)
  gesture.endSlide()
  expect([gesture.state.stage, gesture.offset.value.x]).toEqual(['locked', 0])
  gesture.slide(-200)
  expect(gesture.offset.value.x).toBe(-160)
  gesture.endSlide()
  expect(chat.asked).toEqual([started, cancelled])
  gesture.start('locked')
  gesture.close()
  expect(chat.asked).toEqual([started, cancelled, started, cancelled])
})

it('keeps what was recorded before the microphone was lost, until the user sends it', () => {
  const { chat, gesture } = setUp()
  gesture.press(1)
  vi.advanceTimersByTime(2500)
  chat.tell({ name: 'recordingInterrupted', seconds: 0.4 })
  vi.advanceTimersByTime(5000)
  expect(recordedTime(gesture.state)).toBe(400)
  gesture.release(1)
  expect(chat.asked).toEqual([started])
  gesture.send()
  expect(chat.asked).toEqual([started, ['sendRecording']])
})

it('counts the time from when the microphone has started, which takes a while on a slow phone', () => {
  const { chat, gesture, said } = setUp()
  gesture.start('locked')
  vi.advanceTimersByTime(1500)
  chat.tell({ name: 'recordingStarted' })
  vi.advanceTimersByTime(400)
  expect(recordedTime(gesture.state)).toBe(400)
  gesture.send()
  expect([chat.asked, said]).toEqual([[started, cancelled], ['chat.recording_too_short']])
})

it('becomes idle if the recording could not be started', () => {
  const { chat, gesture } = setUp()
  gesture.start('locked')
  chat.tell({ name: 'recordingFailed', reason: 'denied' })
  expect(gesture.state.stage).toBe('idle')
})

it.each([
  [59_900, '00:59:9'],
  [65_432, '01:05:4'],
  [3_605_000, '00:05:0'],
])('shows %d ms as %s', (time, text) => expect(formatRecordedTime(time)).toBe(text))

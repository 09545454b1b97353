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
])('held for %d s and let go at %j', (seconds, offset, stage, asked) => {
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

it('follows one finger: another one on the microphone neither begins nor ends a recording', () => {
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

it('a locked recording is slid away or sent, and ends with the chat', () => {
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

it('what was said before the microphone was taken away stays, whatever the finger does', () => {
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

it('counts from when the microphone hears something, which a slow phone takes a while for', () => {
  const { chat, gesture, said } = setUp()
  gesture.start('locked')
  vi.advanceTimersByTime(1500)
  chat.tell({ name: 'recordingStarted' })
  vi.advanceTimersByTime(400)
  expect(recordedTime(gesture.state)).toBe(400)
  gesture.send()
  expect([chat.asked, said]).toEqual([[started, cancelled], ['chat.recording_too_short']])
})

it('has no recording when there is none', () => {
  const { chat, gesture } = setUp()
  gesture.start('locked')
  chat.tell({ name: 'recordingFailed', reason: 'denied' })
  expect(gesture.state.stage).toBe('idle')
})

it.each([
  [59_900, '00:59:9'],
  [65_432, '01:05:4'],
  [3_605_000, '00:05:0'],
])('%d ms read %s', (time, text) => expect(formatRecordedTime(time)).toBe(text))

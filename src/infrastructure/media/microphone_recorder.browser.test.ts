import { expect, it, vi } from 'vitest'
import { lengthOfVoice } from '@/domain/media/voice_length'
import { wait } from '@/platform/promises/wait'
import { MicrophoneRecorder } from './microphone_recorder'

const silence = vi.fn()
const takeRecorder = () => new MicrophoneRecorder(silence)
const always = () => true

/** Returns the length in seconds. */
async function lengthOf(voice: Uint8Array): Promise<number> {
  const context = new OfflineAudioContext({ length: 1, sampleRate: 44_100 })
  return (await context.decodeAudioData(voice.slice().buffer)).duration
}

const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia')
const microphones = (): Promise<MediaStream[]> => Promise.all(open.mock.results.map(({ value }) => value))
const tracks = async () => (await microphones()).flatMap((microphone) => microphone.getTracks())

/**
 * Returns how many seconds of sound the microphone provides until it is stopped. On a busy machine, that is less than
 * the time that has passed.
 */
async function listen(microphone: MediaStream | undefined): Promise<number> {
  let length = 0
  const [track] = microphone?.getAudioTracks() ?? []
  if (!track) return length
  for await (const sound of new MediaStreamTrackProcessor({ track, maxBufferSize: 3000 }).readable) {
    length += sound.duration / 1_000_000
    sound.close()
  }
  return length
}

/** Blocks the page, like a slow phone that has a lot to render. */
function keepPageBusy(ms: number) {
  const end = performance.now() + ms
  while (performance.now() < end);
}

it('records a file that can be played, from the first moment on, even while the page is busy', async () => {
  const recorder = takeRecorder()
  expect(await recorder.permission()).toBe('granted')
  expect(await recorder.requestPermission()).toBe('granted')
  const startedAt = performance.now()
  const pieces: Uint8Array<ArrayBuffer>[] = []
  const recording = await recorder.start(always, (piece) => pieces.push(piece.slice()))
  expect(silence).toHaveBeenCalledOnce()
  const second = (await microphones()).at(-1)?.clone()
  const heard = listen(second)
  for (let time = 0; time < 4; time++) {
    await wait(100)
    keepPageBusy(400)
  }
  const finished = recording?.finish()
  await wait(50)
  for (const track of second?.getTracks() ?? []) track.stop()
  const longest = (performance.now() - startedAt) / 1000
  const voice = (await finished) ?? new Uint8Array()
  const length = await lengthOf(voice)
  expect(lengthOfVoice(voice)).toBeCloseTo(length, 1)
  expect(length).toBeGreaterThan((await heard) - 0.1)
  expect(length).toBeLessThan(longest + 0.3)
  // The pieces received so far can be played at any time.
  expect(new Uint8Array(await new Blob(pieces).arrayBuffer())).toEqual(voice)
  const half = new Uint8Array(await new Blob(pieces.slice(0, pieces.length / 2)).arrayBuffer())
  expect([await lengthOf(half), lengthOfVoice(half)]).toEqual(Array(2).fill(expect.closeTo(length / 2, 1)))
  await recording?.ended
  expect((await tracks()).map(({ readyState }) => readyState)).toEqual(['ended', 'ended'])
})

it('starts no other recording while one is wanted, even while the microphone is still opening', async () => {
  const recorder = takeRecorder()
  let isWanted = true
  const opening = recorder.start(() => isWanted)
  expect(await recorder.start(always)).toBeNull()
  const first = await opening
  expect(await recorder.start(always)).toBeNull()
  isWanted = false
  const second = await recorder.start(always)
  expect(second).not.toBeNull()
  await wait(200)
  await Promise.all([first?.cancel(), second?.cancel()])
  expect((await tracks()).every(({ readyState }) => readyState === 'ended')).toBe(true)
})

it('keeps what was recorded before the microphone was disconnected', async () => {
  const recording = await takeRecorder().start(always)
  await wait(300)
  const microphone = (await tracks()).at(-1)
  microphone?.dispatchEvent(new Event('ended'))
  await recording?.ended
  const voice = await recording?.finish()
  expect(await lengthOf(voice ?? new Uint8Array())).toBeGreaterThan(0)
  expect(await recording?.finish()).toBe(voice)
})

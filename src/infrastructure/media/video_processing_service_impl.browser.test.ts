import { afterEach, expect, it, vi } from 'vitest'
import {
  UnsupportedVideoFormatException,
  VideoSoundLostException,
} from '@/application/media/video_processing_service'
import { largestUpload } from '@/domain/media/file_limits'
import { PagePrivateFiles } from '@/platform/files/page_private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { drawVideo } from '@/platform/media/test/draw_video'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaEncryptionServiceImpl } from './media_encryption_service_impl'
import { mediaJobs } from './media_jobs'
import { VideoProcessingServiceImpl } from './video_processing_service_impl'

const mediaWorker = new JobWorker(
  () => new Worker(new URL('./media_worker.ts', import.meta.url), { type: 'module' }),
)
const files = new PagePrivateFiles(mediaWorker)
const encryption = new MediaEncryptionServiceImpl(mediaWorker, mediaJobs(new WorkerPrivateFiles()), files)
const videos = new VideoProcessingServiceImpl(
  files,
  encryption,
  () => new JobWorker(() => new Worker(new URL('./video_worker.ts', import.meta.url), { type: 'module' })),
)

afterEach(() => {
  vi.restoreAllMocks()
  return files.delete('videos')
})

interface Part {
  start?: number
  end?: number
  signal?: AbortSignal
  onProgress?: (fraction: number) => void
}

async function normalize(
  video: Blob,
  { start = 0, end, signal = new AbortController().signal, onProgress = () => {} }: Part = {},
) {
  await files.write('videos/source', video)
  const part = { start, end: end ?? null }
  return videos.normalizeToMp4({
    source: 'videos/source',
    output: 'videos/output',
    ...part,
    signal,
    onProgress,
  })
}

/** Returns the colour in the middle of the lower edge. */
async function colorAt(video: Blob, second: number): Promise<readonly number[]> {
  for await (const frame of videos.drawFrames(video, [second], 64)) {
    const picture = await createImageBitmap(frame ?? new Blob())
    const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d')
    context?.drawImage(picture, 0, 0)
    return [...(context?.getImageData(picture.width / 2, picture.height - 2, 1, 1).data.slice(0, 3) ?? [])]
  }
  return []
}

it('scales down a part of a large video, keeps its sound, and begins exactly where it should', async () => {
  const progress: number[] = []
  const video = await drawVideo(2, { width: 1440, height: 810, frameRate: 40, sounds: 1 })
  const made = await normalize(video, { start: 0.7, end: 1.9, onProgress: (done) => progress.push(done) })
  expect(made).toMatchObject({ width: 1280, height: 720, frameRate: 30, isPlayable: true })
  expect(made.seconds).toBeCloseTo(1.2, 1)
  expect(progress.length).toBeGreaterThan(1)
  expect(progress).toEqual([...progress].sort((one, other) => one - other))
  const written = await files.readBlob('videos/output')
  const [before, after] = [await colorAt(video, 0.7), await colorAt(written, 0)]
  for (const [index, color] of before.entries())
    expect(Math.abs(color - (after[index] ?? 0))).toBeLessThan(20)
  expect(await files.list('drafts')).toEqual([])
})

it('recognises a received video, encrypted or not, and does not take it for a voice', async () => {
  const film = 'videos/film'
  await files.write(film, await drawVideo(2, { width: 1920, height: 1080, sounds: 1 }))
  const key = encryption.generateFileKey()
  await encryption.encrypt(film, key)
  expect(await videos.isPlayable(film, null, 'video')).toBe(true)
  await encryption.replace(film)
  expect(await videos.isPlayable(film, key, 'video')).toBe(true)
  expect(await videos.isPlayable(film, key, 'voice')).toBe(false)
})

it('turns a silent video upright if the camera was held on its side', async () => {
  const video = await drawVideo(0.5, { width: 1600, height: 900, rotation: 90 })
  expect(await videos.probe(video)).toMatchObject({ width: 900, height: 1600 })
  expect(await normalize(video)).toMatchObject({ width: 720, height: 1280, isPlayable: true })
})

it('cuts a long video without encoding it again, and shows nothing that was cut off', async () => {
  const video = await drawVideo(200, { width: 160, height: 90, frameRate: 5 })
  const made = await normalize(video, { start: 10.5, end: 195 })
  expect(made.seconds).toBeGreaterThan(182)
  expect(made.seconds).toBeLessThan(184.6)
  // Encoded again, the video would have another bitrate.
  const written = await files.readBlob('videos/output')
  expect(written.size / video.size).toBeCloseTo(made.seconds / 200, 1)
})

it('encodes a long video again if a copy could only begin much later', async () => {
  const video = await drawVideo(195, { width: 160, height: 90, frameRate: 5, keyFrameInterval: 100 })
  const made = await normalize(video, { start: 8 })
  expect(made.seconds).toBeCloseTo(187, 0)
})

it('encodes a part of a video if its copy turns out too large', async () => {
  const readBlob = files.readBlob.bind(files)
  vi.spyOn(files, 'readBlob')
    .mockImplementationOnce(readBlob)
    .mockImplementationOnce(async (copy) => {
      // Only the returned blob is too large, not the file: writing so much would take a busy machine most of a minute.
      await files.write(copy, new Blob([new Uint8Array(largestUpload / 10)]))
      return new Blob([new Uint8Array(largestUpload + 1)])
    })
  const video = await drawVideo(181, { width: 160, height: 90, frameRate: 1 })
  expect((await normalize(video)).size).toBeLessThan(largestUpload / 10)
})

it('encodes a video of three minutes that is too large to be copied', async () => {
  const video = await drawVideo(181, { width: 160, height: 90, frameRate: 1 })
  // An MP4 can contain a box of unused space.
  const room = new Uint8Array(largestUpload)
  new DataView(room.buffer).setUint32(0, room.length)
  room.set(new TextEncoder().encode('free'), 4)
  const made = await normalize(new Blob([video, room]))
  expect(made.seconds).toBeCloseTo(181, 0)
  expect(made.size).toBeLessThan(largestUpload / 10)
})

/** Returns a video whose first audio track claims to have this format. */
async function drawWithSound(format: string, sounds: number): Promise<Blob> {
  const bytes = new Uint8Array(await (await drawVideo(1, { sounds })).arrayBuffer())
  const name = [...'Opus'].map((letter) => letter.charCodeAt(0))
  const place = bytes.findIndex((_, at) => name.every((byte, index) => bytes[at + index] === byte))
  bytes.set(new TextEncoder().encode(format), place)
  return new Blob([bytes])
}

it.each(['samr', 'ac-3'])('refuses a video whose sound (%s) would be lost', async (format) => {
  const video = await drawWithSound(format, 1)
  expect(await videos.probe(video)).toMatchObject({ losesSound: true })
  await expect(normalize(video)).rejects.toThrow(VideoSoundLostException)
  expect(await files.list('videos')).toEqual(['source'])
})

it('uses the one of two audio tracks that can be converted', async () => {
  const video = await drawWithSound('ac-3', 2)
  expect(await videos.probe(video)).toMatchObject({ losesSound: false })
  expect(await normalize(video)).toMatchObject({ isPlayable: true })
  const written = await files.readBlob('videos/output')
  const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await written.arrayBuffer())
  expect(sound.duration).toBeCloseTo(1, 0)
})

it('leaves no file behind if it is cancelled, and can then convert the next video', async () => {
  const video = await drawVideo(2)
  const cancel = new AbortController()
  const cancelled = normalize(video, { signal: cancel.signal, onProgress: () => cancel.abort() })
  await expect(cancelled).rejects.toThrow(cancel.signal.reason)
  expect(await files.list('videos')).toEqual(['source'])
  expect((await normalize(video)).seconds).toBeCloseTo(2, 1)
})

it.each<[what: string, change: (video: Blob) => Blob]>([
  ['is no video', () => new Blob(['no video'])],
  ['is empty', () => new Blob()],
  ['ends early', (video) => video.slice(0, video.size / 2)],
  ['has only sound', () => new Blob([new Uint8Array(4000)])],
])('refuses a file that %s', async (_, change) => {
  const broken = change(await drawVideo(1))
  await expect(normalize(broken)).rejects.toThrow(UnsupportedVideoFormatException)
  expect(await files.list('videos')).toEqual(['source'])
})

import { expect, it } from 'vitest'
import { largestUpload } from './file_limits'
import { estimateSize, planVideo, type VideoMetadata } from './video_plan'

const video: VideoMetadata = {
  width: 1920,
  height: 1080,
  seconds: 600,
  frameRate: 30,
  size: 400_000_000,
  isPlayable: true,
  losesSound: false,
  soundBitrate: 128_000,
}
const encoded = { kind: 'encode', width: 1280, height: 720, frameRate: null, bitrate: 3_041_280 }

it.each<[what: string, video: Partial<VideoMetadata>, seconds: number, plan: object]>([
  ['a short part', {}, 179.9, encoded],
  ['a long part that is small enough', { size: 340_000_000 }, 180, { kind: 'copy' }],
  ['a long part that is too large to be copied', {}, 180, encoded],
  [
    'a long part that not every device can play',
    { isPlayable: false },
    600,
    { ...encoded, bitrate: 1_186_215 },
  ],
  [
    'a tall video with a slightly too high frame rate',
    { width: 1080, height: 1921, frameRate: 59.9 },
    20,
    { width: 720, height: 1280, frameRate: 30 },
  ],
  [
    'a video that is small already',
    { width: 640, height: 360, frameRate: 25, size: 15_000_000 },
    20,
    { width: 640, height: 360, bitrate: 200_000 },
  ],
])('chooses how to prepare %s', (_, facts, seconds, plan) => {
  expect(planVideo({ ...video, ...facts }, seconds)).toMatchObject(plan)
})

it('keeps encoded parts below the size limit, unless they are far too long, and knows the size of copied parts', () => {
  const large = { ...video, width: 4000, height: 4000, size: 4_000_000_000 }
  expect(estimateSize(large, 179)).toBeLessThan(largestUpload)
  expect(estimateSize({ ...large, isPlayable: false, soundBitrate: 320_000 }, 600)).toBeLessThan(
    largestUpload,
  )
  const small = { ...video, size: 100_000_000 }
  expect([estimateSize(small, 600), estimateSize(small, 300)]).toEqual([100_000_000, 50_000_000])
  const film = { ...large, seconds: 7200, isPlayable: false }
  expect(estimateSize(film, 7200)).toBeGreaterThan(largestUpload)
})

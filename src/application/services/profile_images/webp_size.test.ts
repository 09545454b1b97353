/*
 * Has sharp encode real pictures in three WebP variants and checks webpSize on each, whole and cut
 * short.
 */
import sharp, { type WebpOptions } from 'sharp'
import { expect, it } from 'vitest'
import { webpSize } from './webp_size'

it.each<[kind: string, alpha: number, options: WebpOptions]>([
  ['VP8 ', 1, {}],
  ['VP8L', 1, { lossless: true }],
  ['VP8X', 0.5, {}],
])('tells the size of a whole picture of the kind %s, and of no other', async (kind, alpha, options) => {
  const background = { r: 200, g: 60, b: 20, alpha }
  const drawn = sharp({ create: { width: 300, height: 1024, channels: 4, background } })
  const bytes = new Uint8Array(await drawn.webp(options).toBuffer())
  expect(new TextDecoder().decode(bytes.subarray(12, 16))).toBe(kind)
  expect(webpSize(bytes)).toEqual({ width: 300, height: 1024 })
  // One byte less, and the length in the RIFF header plus 8 no longer equals the number of bytes.
  expect(webpSize(bytes.slice(0, -1))).toBeNull()
  expect(webpSize(bytes.slice(0, 11))).toBeNull()
})

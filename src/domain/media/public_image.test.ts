import { expect, it } from 'vitest'
import { publicImageSize, selectVariant } from './public_image'

it.each([
  [48, 2.75, 256],
  [128, 1, 128],
  [200, 3, 1024],
  [600, 3, 1024],
])('a square of %i at a ratio of %f needs %i pixels', (side, ratio, size) => {
  expect(publicImageSize(side, ratio)).toBe(size)
})

it.each<[variants: string[], wanted: number, chosen: string | undefined]>([
  [['512x512 webp', '128x128 webp', '256x256 webp'], 300, '512x512 webp'],
  [['512x512 webp', '1024x1024 webp'], 2000, '1024x1024 webp'],
  [['256x256 webp', '512x512 jpeg', '1024x768 webp', '200x200 webp'], 300, '256x256 webp'],
  [['256x256 png'], 256, undefined],
])('selects from %j for %i pixels: %s', (variants, wanted, chosen) => {
  const image = {
    fileId: 'f',
    refreshAfterUtc: new Date(),
    variants: variants.map((url) => {
      const [width = 0, height = 0] = url.split(/[x ]/).map(Number)
      return { width, height, format: url.split(' ')[1] ?? '', url }
    }),
  }
  expect(selectVariant(image, wanted)?.url).toBe(chosen)
})

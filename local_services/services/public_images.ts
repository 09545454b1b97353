import { fields, list, text } from '../frame/fields.ts'
import { loadSharp } from '../frame/load_sharp.ts'
import { Refusal } from '../frame/refusal.ts'
import { type Frame, readBody, type Service } from '../frame/service.ts'
import { drawPortrait } from '../people/portraits.ts'
import { partsOf, type StoredFile } from './stored_file.ts'

const sizes = [128, 256, 512, 1024]
const refreshHours = 24

/** Square versions of public pictures, in four sizes. They are created whenever they are requested. */
export const publicImages: Service = {
  path: '/file/api',
  start(http, { bytes, state, now }) {
    const originalOf = findOriginals(state, bytes)

    http.post('/Files/GetPublicImageVariants', (c) => {
      const { fileIds } = readBody(c, fields({ fileIds: list(text, 50) }))
      const { origin } = new URL(c.req.url)
      return c.json(
        fileIds.map((fileId) => ({
          image: originalOf(fileId) && {
            fileId,
            refreshAfterUtc: new Date(now() + refreshHours * 3_600_000).toISOString(),
            variants: sizes.map((size) => ({
              width: size,
              height: size,
              format: 'webp',
              url: `${origin}/file/api/images/${fileId}/${size}.webp`,
            })),
          },
        })),
      )
    })

    http.get('/images/:fileId/:name', async (c) => {
      const { fileId, name } = c.req.param()
      const size = sizes.find((known) => name === `${known}.webp`)
      const original = originalOf(fileId)
      if (!size || !original) throw new Refusal('errors.not_found', 404)
      const image = await loadSharp()(original()).rotate().resize(size, size).webp().toBuffer()
      return c.body(new Uint8Array(image), 200, { 'content-type': 'image/webp' })
    })
  },
}

/** Returns a function that finds the picture of a file: undefined unless the file is a complete, public picture. */
function findOriginals(state: Frame['state'], bytes: Frame['bytes']) {
  const files = state.table<StoredFile>('files')
  return (fileId: string): (() => Uint8Array) | undefined => {
    const portrait = drawPortrait(fileId)
    if (portrait !== undefined) return () => Buffer.from(portrait)
    const file = files.get(fileId)
    if (!file?.isPublic || file.completedAt === null || !file.mimeType.startsWith('image/')) return undefined
    const parts = Array.from({ length: partsOf(file) }, (_, index) => `${file.id}.${index + 1}`)
    return () => Buffer.concat(parts.map((part) => bytes.read(part, 0, file.size)))
  }
}

import { expect, it } from 'vitest'
import { parseMediaMessage, selectedDuration, writeMediaMessage } from './media_message'

const image = {
  originalUniqueName: 'a.jpg',
  displayName: 'beach.jpg',
  fileId: '',
  size: 1234.9,
  mimeType: 'image/jpeg',
  blurHash: '',
}
const voice = { ...image, duration: 4 }

const rewritten = (type: string, json: object) => {
  const message = parseMediaMessage(JSON.stringify(json), type)
  return message && JSON.parse(writeMediaMessage(message))
}

it('reads and writes the descriptions of pictures, and of voice messages, which last at least one second', () => {
  const written = { ...image, size: 1234, width: 0, height: 0 }
  expect(rewritten('image', image)).toEqual(written)
  const { originalUniqueName: tempUniqueName, ...older } = image
  expect(rewritten('image', { ...older, tempUniqueName, caption: null })).toEqual(written)
  expect(rewritten('voice', { ...voice, duration: 0 })).toMatchObject({ duration: 1 })
})

it('replaces missing details of a video with defaults', () => {
  expect(rewritten('video', { originalUniqueName: 'a.mp4', displayName: 'a' })).toEqual({
    originalUniqueName: 'a.mp4',
    displayName: 'a',
    fileId: '',
    size: 0,
    mimeType: 'video/mp4',
    blurHash: '',
    width: 0,
    height: 0,
    duration: 0,
    thumbnailSize: 0,
    thumbnailMimeType: 'image/jpeg',
    thumbnailIsPublic: false,
  })
})

it.each<[type: string, content: unknown]>([
  ['image', { ...image, fileId: undefined }],
  ['image', { ...image, width: '640' }],
  ['voice', { ...voice, originalUniqueName: undefined, tempUniqueName: 'a.aac' }],
  ['voice', { ...voice, duration: undefined }],
  ['video', []],
  ['text', image],
  ['constructor', image],
])('refuses a description of type %s: %j', (type, content) => {
  expect(parseMediaMessage(JSON.stringify(content), type)).toBeNull()
  expect(parseMediaMessage('{', type)).toBeNull()
})

it.each<[start: number | undefined, end: number | undefined, seconds: number]>([
  [2000, 7500, 5.5],
  [undefined, 7500, 7.5],
  [2000, 2000, 12],
  [2000, undefined, 12],
])('plays a video from %s to %s for %s seconds', (trimStartMs, trimEndMs, seconds) => {
  const content = JSON.stringify({ ...image, duration: 12, trimStartMs, trimEndMs })
  const video = parseMediaMessage(content, 'video')
  expect(video && selectedDuration(video)).toBe(seconds)
})

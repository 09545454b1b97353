import { expect, it } from 'vitest'
import { MediaServer, type MediaSource } from './media_server'

const content = new Uint8Array(1000).map((_, index) => index)
const sourceOf = (bytes: Uint8Array<ArrayBuffer>): MediaSource => ({
  contentType: 'video/mp4',
  length: async () => bytes.length,
  async *read(start, end) {
    yield bytes.slice(start, end)
  },
})
const server = new MediaServer(async () => true)
const address = server.publish(sourceOf(content))
const emptyAddress = server.publish(sourceOf(new Uint8Array()))

async function ask(range: string | null, { path = address, method = 'GET' } = {}) {
  const { status, headers, body } = await server.answer({ path, method, range })
  const received: number[] = []
  for await (const piece of body ?? []) received.push(...piece)
  return { status, headers, received }
}

it.each<[range: string | null, start: number, end: number]>([
  [null, 0, 1000],
  ['bytes=0-1,5-9', 0, 1000],
  ['items=0-5', 0, 1000],
  ['bytes=5', 0, 1000],
])('answers the range "%s" with the whole file', async (range, start, end) => {
  const { status, headers, received } = await ask(range)
  expect([status, headers['content-length'], headers['content-range']]).toEqual([200, '1000', undefined])
  expect(received).toEqual([...content.slice(start, end)])
})

it.each<[range: string, start: number, end: number]>([
  ['bytes=0-', 0, 1000],
  ['bytes=10-19', 10, 20],
  ['bytes=500-2000', 500, 1000],
  ['bytes=-100', 900, 1000],
  ['bytes=-5000', 0, 1000],
])('answers the range "%s" with that part', async (range, start, end) => {
  const { status, headers, received } = await ask(range)
  expect([status, headers['content-length'], headers['content-range']]).toEqual([
    206,
    String(end - start),
    `bytes ${start}-${end - 1}/1000`,
  ])
  expect(received).toEqual([...content.slice(start, end)])
})

it.each(['bytes=1000-', 'bytes=5-4', 'bytes=x-5', 'bytes=5-x', 'bytes=-0', 'bytes=-'])(
  'refuses the range "%s"',
  async (range) => {
    expect(await ask(range)).toMatchObject({ status: 416, headers: { 'content-range': 'bytes */1000' } })
  },
)

it('handles empty and damaged files, HEAD requests, and URLs that were revoked', async () => {
  expect(await ask(null, { path: emptyAddress })).toMatchObject({ status: 200, received: [] })
  expect(await ask('bytes=0-', { path: emptyAddress })).toMatchObject({ status: 416 })
  expect(await ask('bytes=0-99', { method: 'HEAD' })).toMatchObject({
    status: 206,
    headers: { 'content-length': '100', 'cache-control': 'no-store' },
    received: [],
  })
  expect(await ask(null, { method: 'POST' })).toMatchObject({ status: 405 })
  const damaged = server.publish({
    ...sourceOf(content),
    async *read() {
      yield await Promise.reject(new Error('It does not open.'))
    },
  })
  await expect(ask('bytes=10-19', { path: damaged })).rejects.toThrow('It does not open.')
  server.revoke(emptyAddress)
  expect(await ask(null, { path: emptyAddress })).toMatchObject({ status: 404 })
})

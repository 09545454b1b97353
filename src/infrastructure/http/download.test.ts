import { expect, it } from 'vitest'
import { download } from './download'

async function* chunks() {
  yield new TextEncoder().encode('abc')
  yield new TextEncoder().encode('def')
}

it.each<[what: string, status: number, headers: Record<string, string>, start: number, arrived: string[]]>([
  ['as long as announced', 200, { 'content-length': '6' }, 0, ['abc', 'def']],
  ['of unknown length', 200, {}, 0, ['abc', 'def']],
  ['of a gzip response', 200, { 'content-length': '4', 'content-encoding': 'gzip' }, 0, ['abc', 'def']],
  ['too long', 200, { 'content-length': '5' }, 0, ['abc', 'errors.download_failed']],
  ['too short', 200, { 'content-length': '7' }, 0, ['abc', 'def', 'errors.download_failed']],
  ['of the part asked for', 206, { 'content-range': 'bytes 4-9/10' }, 4, ['abc', 'def']],
  ['of another part', 206, { 'content-range': 'bytes 0-5/10' }, 4, ['errors.download_failed']],
  ['with the whole file instead of a part', 200, { 'content-length': '6' }, 4, ['ef']],
])('reads a body %s', async (_, status, headers, start, expected) => {
  const arrived: string[] = []
  try {
    const response = { status, headers: new Headers(headers), data: null, chunks: chunks() }
    for await (const chunk of download(response, start)) arrived.push(new TextDecoder().decode(chunk))
  } catch (error) {
    arrived.push(Object(error).code)
  }
  expect(arrived).toEqual(expected)
})

import { expect, it, vi } from 'vitest'
import { opensUpload } from './opened_upload'

it.each([
  ['/file/api/contents/a?signature=b', true],
  ['/FILE//api/contents/a', true],
  ['/%66ile/api/contents/a', true],
  ['/x/..%2ffile/api/contents/a', true],
  ['/images/a', true],
  ['/', false],
  ['/?next=/file/api/contents/a', false],
  ['/wallet/api/v1/gateway/a', false],
])('treats a page at %s as an uploaded file: %s', (path, isUpload) => {
  vi.stubGlobal('location', new URL('http://localhost'))
  const url = new URL(path, 'http://localhost').href
  expect(opensUpload({ mode: 'navigate', url })).toBe(isUpload)
  expect(opensUpload({ mode: 'cors', url })).toBe(false)
  expect(opensUpload({ mode: 'navigate', url: url.replace('localhost', 'elsewhere') })).toBe(false)
})

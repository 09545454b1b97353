/*
 * Checks that encoding and decoding are inverse, and that decoding refuses text which `atob` alone
 * would partly accept.
 */
import { describe, expect, it } from 'vitest'
import { decodeBase64, encodeBase64 } from './base64'

describe('base64', () => {
  it.each([[], [0], [0, 255], [250, 251, 252]])('decodes what it has encoded: %j', (...bytes) => {
    expect([...decodeBase64(encodeBase64(Uint8Array.from(bytes)))]).toEqual(bytes)
  })

  // "AB==" has stray bits: it decodes to one zero byte, which encodes as "AA==".
  it.each(['a2V', 'a2V5=', ' a2V5', 'a2V5\n', 'AB==', '-_-_', '!'])(
    'refuses everything that is not valid base64: %j',
    (text) => {
      expect(() => decodeBase64(text)).toThrow("Text doesn't contain base64")
    },
  )
})

import { describe, expect, it } from 'vitest'
import { FormatException } from '@/core/exceptions/format_exception'
import { parsePayload, payloadToJsonText, plainPayload } from './payload_message'

describe('a payload', () => {
  it('is written in the format that other devices expect', () => {
    const payload = {
      content: 'sealed',
      encryptionType: 'e2ee',
      ttlSeconds: null,
      encryptedMessageKey: 'key',
      senderKeyVersion: 1,
      targetKeyVersion: 2,
    } as const
    const json =
      '{"content":"sealed","encryptionType":"e2ee","encryptedMessageKey":"key","senderKeyVersion":1,"targetKeyVersion":2}'
    expect(payloadToJsonText(payload)).toBe(json)
    expect(parsePayload(json)).toEqual(payload)
  })

  it.each([
    ['{"is_secret":true,"value":7}', { encryptionType: 'e2ee', content: '7' }],
    ['{"encryptionType":" AES256 ","isSecret":true}', { encryptionType: 'aes256' }],
    [
      '{"encryptionType":"rot13","encrypted_message_key":"k"}',
      { encryptionType: 'e2ee', encryptedMessageKey: 'k' },
    ],
    ['{"encryptionType":"rot13","messageKey":""}', { encryptionType: 'none', encryptedMessageKey: '' }],
    ['{"content":null,"value":"old","sender_key_version":"3"}', { content: 'old', senderKeyVersion: 3 }],
    ['{"ttlSeconds":30.9}', { ttlSeconds: 30 }],
    ['{"ttlSeconds":"abc","ttl_seconds":30}', { ttlSeconds: null }],
    ['{"ttlSeconds":1e999}', { ttlSeconds: Number.MAX_SAFE_INTEGER }],
    ['[1]', plainPayload('')],
    ['null', plainPayload('')],
  ])('reads %s', (json, expected) => {
    expect(parsePayload(json)).toMatchObject(expected)
  })

  it('throws for invalid JSON, without quoting it in the error', () => {
    expect(() => parsePayload('{"content":"secret')).toThrow(FormatException)
    expect(() => parsePayload('{"content":"secret')).not.toThrow(/secret/)
  })
})

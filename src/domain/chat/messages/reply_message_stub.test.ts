/*
 * Checks that a quote survives the way to JSON and back, that a timed message's text is dropped in
 * both directions, and that damaged JSON still yields a usable stub.
 */
import { describe, expect, it } from 'vitest'
import { plainPayload } from './payload_message'
import { parseReplyStub, replyStubToJson } from './reply_message_stub'

const stub = {
  messageId: 'm',
  senderId: 's',
  sendDateTime: 5,
  value: plainPayload('words'),
  messageType: 'voice',
} as const

describe('a quote', () => {
  it('is read as it was written, but never contains the text of a timed message', () => {
    expect(parseReplyStub(JSON.stringify(replyStubToJson(stub)))).toEqual(stub)
    const timed = { ...stub, value: plainPayload('words', 10) }
    expect(JSON.stringify(replyStubToJson(timed))).not.toContain('words')
    // This JSON bypasses `replyStubToJson`, so it does contain the text, and the reader has to
    // drop it.
    expect(parseReplyStub(JSON.stringify(timed)).value).toBeNull()
  })

  it.each([
    ['{"messageType":"2"}', { messageId: '', value: null, messageType: 'image' }],
    ['{"messageType":3,"sendDateTime":"7"}', { sendDateTime: 7, messageType: 'text' }],
    [
      '{"value":"{\\"content\\":\\"inner\\"}","messageId":9}',
      { value: plainPayload('inner'), messageId: '9' },
    ],
    ['   ', { messageId: '', sendDateTime: 0, value: plainPayload('') }],
    ['{"messageId":"m"', { messageId: '', value: plainPayload('Corrupted data') }],
    ['[]', { value: plainPayload('Corrupted data') }],
  ])('reads %s', (json, expected) => {
    // `toMatchObject` compares only the listed fields, so a row names just those that matter for
    // its input.
    expect(parseReplyStub(json)).toMatchObject(expected)
  })
})

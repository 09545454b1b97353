import { expect, it } from 'vitest'
import { FormatException } from '@/core/exceptions/format_exception'
import { chatPreviewMarkers } from '../chats/chat'
import { decodeMessagePreview, encodeMessagePreview } from './message_preview'
import { plainPayload } from './payload_message'
import { createPrivateMessage } from './private_message'

const conversation = { accountId: 'account', peerId: 'peer' }
const message = createPrivateMessage({
  userAccountId: 'account',
  messageId: 'id',
  senderId: 'peer',
  receiverId: 'account',
  type: 'text',
  payload: plainPayload(' hello '),
  sentAt: 5,
  status: 'sentSuccess',
})
const preview =
  '{"encryptionType":"none","type":"text","value":"hello","senderId":"peer","receiverId":"account","messageId":"id","workspaceId":null,"sentAt":5,"revision":0}'

it('stores a whole message as the preview, but nothing of a timed one', () => {
  expect(encodeMessagePreview(message)).toBe(preview)
  expect(decodeMessagePreview(conversation, preview)).toEqual({ ...message, payload: plainPayload('hello') })
  const sealed = { ...message.payload, encryptionType: 'e2ee' as const, senderKeyVersion: 3 }
  const sealedPreview = encodeMessagePreview({ ...message, payload: sealed })
  expect(decodeMessagePreview(conversation, sealedPreview)?.payload).toEqual(sealed)
  expect(encodeMessagePreview({ ...message, ttlSeconds: 30 })).toBe(chatPreviewMarkers.timed)
})

it('returns null for a message of another conversation, and throws for a damaged preview', () => {
  expect(decodeMessagePreview({ accountId: 'account', peerId: 'other' }, preview)).toBeNull()
  expect(decodeMessagePreview(conversation, '')).toBeNull()
  for (const damaged of [
    chatPreviewMarkers.timed,
    preview.replace('"text"', '"song"'),
    preview.replace('5', '"5"'),
  ]) {
    expect(() => decodeMessagePreview(conversation, damaged)).toThrow(FormatException)
  }
})

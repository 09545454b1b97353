import { expect, it } from 'vitest'
import { plainPayload } from './payload_message'
import { changePrivateMessage, createPrivateMessage, type PrivateMessage } from './private_message'

const message = (values: Partial<PrivateMessage>) =>
  createPrivateMessage({
    userAccountId: 'a',
    messageId: null,
    senderId: 'b',
    receiverId: 'a',
    type: 'text',
    payload: plainPayload('words'),
    sentAt: 1,
    status: 'sentSuccess',
    ...values,
  })

it('a timed message expires when its lifetime has passed since it was seen', () => {
  expect(message({ ttlSeconds: 30, seenAt: 1_000 }).expiresAt).toBe(31_000)
  expect(message({ ttlSeconds: 30, seenAt: 0 }).expiresAt).toBeNull()
  expect(message({ ttlSeconds: 30, seenAt: 1_000, expiresAt: 5 }).expiresAt).toBe(5)

  const seen = message({ ttlSeconds: 30, seenAt: 1_000, expiresAt: 5 })
  expect(changePrivateMessage(seen, { seenAt: 1_000, status: 'seen' }).expiresAt).toBe(5)
  expect(changePrivateMessage(seen, { seenAt: 2_000 }).expiresAt).toBe(32_000)
  const payload = plainPayload('words', 30)
  expect(changePrivateMessage(message({ seenAt: 1_000 }), { payload })).toMatchObject({
    ttlSeconds: 30,
    expiresAt: 31_000,
  })
})

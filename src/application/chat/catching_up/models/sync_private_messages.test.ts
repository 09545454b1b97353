import { expect, it } from 'vitest'
import { plainPayload, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { readSyncPrivateMessages } from './sync_private_messages'

const message = {
  messageId: 'm',
  senderUserId: 'peer',
  type: 'text',
  value: '{"content":"words"}',
  dateTime: 3,
}
const quote = { messageId: 'q', senderId: 'me', value: '{"content":"quoted"}' }

it.each([
  [
    'a quote without JSON',
    { replyStub: { ...quote, value: 'quoted' } },
    { replyStub: { value: unreadablePayload } },
  ],
  [
    'a quote that is no text',
    { replyStub: { ...quote, value: 7, sendDateTime: {} } },
    { replyStub: { messageId: 'q' } },
  ],
  ['broken JSON', { value: '{"content' }, { payload: unreadablePayload }],
  ['content that is no text', { value: { content: 'words' } }, { payload: unreadablePayload }],
  ['an unknown type', { type: 9 }, { type: 'text' }],
  ['no sender', { senderUserId: null }, null],
])('reads the other messages if one has %s', (_, damage, expected) => {
  const [damaged, sound] = readSyncPrivateMessages([
    { ...message, ...damage },
    { ...message, replyStub: quote },
  ])
  if (expected) expect(damaged).toMatchObject(expected)
  else expect(damaged).toBeNull()
  expect(sound).toMatchObject({
    payload: plainPayload('words'),
    replyStub: { value: plainPayload('quoted') },
  })
})

import { expect, it } from 'vitest'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'
import { shownMessage, storedMessage } from '../test/shown_message'
import { toPrivateMessageViewModel } from './private_message_view_model'

const voice = {
  originalUniqueName: 'a.aac',
  displayName: 'voice',
  fileId: '',
  size: 1,
  mimeType: '',
  duration: 2,
}
const file = { type: 'voice', payload: plainPayload(JSON.stringify(voice)) } as const
const own = { senderId: 'me', receiverId: 'peer' }

it('shows a file whose data cannot be read as a message that cannot be opened', () => {
  expect(shownMessage(1, file)).toMatchObject({ decryptionStatus: 'success', media: { duration: 2 } })
  expect(shownMessage(1, { type: 'image' })).toMatchObject({ decryptionStatus: 'corrupted', media: null })
})

it.each<[what: string, values: Partial<PrivateMessage>, isRevealed: boolean, isCovered: boolean]>([
  ['ordinary', {}, false, false],
  ['timed', { ttlSeconds: 9 }, false, true],
  ['timed and seen', { ttlSeconds: 9, seenAt: 5 }, false, false],
  ['timed, own, and seen by the peer', { ttlSeconds: 9, seenAt: 5, ...own }, false, true],
  ['timed, own and opened', { ttlSeconds: 9, ...own }, true, false],
  ['timed, own and being sent', { ttlSeconds: 9, messageId: null, ...own }, false, false],
])('a file that is %s is covered: $3', (_, values, isRevealed, isCovered) => {
  const message = storedMessage(1, { ...file, ...values })
  const result = { message, status: 'success', quoteStatus: 'success' } as const
  expect(toPrivateMessageViewModel(result, { isRevealed }).isCovered).toBe(isCovered)
})

it.each<
  [
    what: string,
    stub: Partial<ReplyMessageStub>,
    writer: object,
    known: boolean | 'gone',
    shown: object | null,
  ]
>([
  ['of mine that is stored', {}, {}, true, { senderId: 'me', isMine: true, payload: { content: 'said' } }],
  ['of mine that is not', {}, {}, false, { senderId: null, isMine: false, payload: { content: 'claimed' } }],
  ['of mine, in my reply', {}, own, false, { senderId: 'me', isMine: true }],
  ['of the peer, in their reply', { senderId: 'peer' }, {}, false, { senderId: 'peer', isMine: false }],
  ['that is timed and stored', { value: null }, {}, true, { payload: { content: 'said' } }],
  ['that is timed and missing', { value: null }, {}, false, null],
  ['of mine that was deleted', {}, own, 'gone', null],
])('decides what to show of a quoted message %s', (_, values, writer, known, shown) => {
  const opened = { status: 'success', quoteStatus: 'success' } as const
  const said = storedMessage(1, { ...own, payload: plainPayload('said') })
  const stub = {
    messageId: said.messageId ?? '',
    senderId: 'me',
    messageType: 'text',
    sendDateTime: 1,
  } as const
  const replyStub = { ...stub, value: plainPayload('claimed'), ...values }
  const { repliedMessage } = toPrivateMessageViewModel(
    { message: storedMessage(2, { ...writer, replyStub }), ...opened },
    { quoted: known === true ? { message: said, ...opened } : known || null },
  )
  if (shown) expect(repliedMessage).toMatchObject(shown)
  else expect(repliedMessage).toBeNull()
})

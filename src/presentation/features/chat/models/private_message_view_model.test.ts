import { describe, expect, it } from 'vitest'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { shownMessage, storedMessage } from '../test/shown_message'
import { isQuotedBy, toPrivateMessageViewModel } from './private_message_view_model'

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

it('a file that nobody can make sense of is shown as a message that cannot be opened', () => {
  expect(shownMessage(1, file)).toMatchObject({ decryptionStatus: 'success', media: { duration: 2 } })
  expect(shownMessage(1, { type: 'image' })).toMatchObject({ decryptionStatus: 'corrupted', media: null })
})

it.each<[what: string, values: Partial<PrivateMessage>, isRevealed: boolean, isCovered: boolean]>([
  ['ordinary', {}, false, false],
  ['timed', { ttlSeconds: 9 }, false, true],
  ['timed and seen', { ttlSeconds: 9, seenAt: 5 }, false, false],
  ['timed, own, and seen by the peer', { ttlSeconds: 9, seenAt: 5, ...own }, false, true],
  ['timed, own and opened', { ttlSeconds: 9, ...own }, true, false],
  ['timed, own and on its way', { ttlSeconds: 9, messageId: null, ...own }, false, false],
])('a file is covered when it is %s', (_, values, isRevealed, isCovered) => {
  const message = storedMessage(1, { ...file, ...values })
  const result = { message, status: 'success', quoteStatus: 'success' } as const
  expect(toPrivateMessageViewModel(result, { isRevealed }).isCovered).toBe(isCovered)
})

describe('a reply', () => {
  const quoted = storedMessage(1, { ttlSeconds: 9 })
  const { messageId, senderId, type: messageType } = quoted
  const stub = { messageId: messageId ?? '', senderId, messageType, sendDateTime: 1, value: null }
  const opened = { status: 'success', quoteStatus: 'success' } as const

  it('quotes the copy that it holds, or the timed message as long as that is there', () => {
    const copy = { ...stub, value: plainPayload('copy') }
    const show = (replyStub: PrivateMessage['replyStub'], found?: PrivateMessage) =>
      toPrivateMessageViewModel(
        { message: storedMessage(2, { replyStub }), ...opened },
        { quoted: found && { message: found, ...opened } },
      ).repliedMessage?.payload.content
    expect([show(copy), show(stub, quoted), show(stub)]).toEqual(['copy', 'message 1', undefined])
  })

  it.each<[what: string, values: Partial<PrivateMessage>, fits: boolean]>([
    ['the timed message that it names', {}, true],
    ['one that is not timed', { ttlSeconds: null }, false],
    ['one of somebody else', own, false],
    ['one of another type', file, false],
    ['one of a workspace', { workspaceId: 'w' }, false],
  ])('quotes %s: %s', (_, values, fits) => {
    expect(isQuotedBy(stub, storedMessage(2), { ...quoted, ...values })).toBe(fits)
  })
})

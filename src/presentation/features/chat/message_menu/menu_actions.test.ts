import { expect, it } from 'vitest'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { sampleMessage } from '../test/sample_conversation'
import { actionsFor } from './menu_actions'

const own = { isMine: true }
const image = { type: 'image' } as const

it.each<[string, Partial<PrivateMessageViewModel>, string]>([
  ['an own text that was seen', { ...own, status: 'seen' }, 'reply edit delete copy'],
  ['one that cannot be opened', { ...own, decryptionStatus: 'failed' }, 'reply delete copy'],
  ['one on its way', { ...own, messageId: null, status: 'sending' }, 'cancelSending copy'],
  ['one that has left', { ...own, messageId: null, status: 'sentToServer' }, 'copy'],
  ['one that has failed', { ...own, messageId: null, status: 'failed' }, 'retry delete copy'],
  ['an own picture', { ...own, ...image }, 'reply delete'],
  ['an own picture on its way', { ...own, ...image, messageId: null, status: 'sending' }, 'cancelSending'],
  ['a text of the peer', {}, 'reply delete report copy'],
  ['one that was forwarded from another account', { receiverId: 'other' }, 'reply delete copy'],
  ['a timed picture of the peer', { ...image, ttlSeconds: 30 }, 'reply delete'],
  ['one that was opened', { ...image, ttlSeconds: 30, seenAt: 1 }, 'reply delete report'],
])('%s', (_, values, actions) => {
  expect(actionsFor(sampleMessage(1, 'text', values)).join(' ')).toBe(actions)
})

it('where nothing can be written, the menu offers nothing that needs it', () => {
  const offered = (values: Partial<PrivateMessageViewModel>) =>
    actionsFor(sampleMessage(1, 'text', values), false).join(' ')
  expect(offered({ ...own, status: 'seen' })).toBe('delete copy')
  expect(offered({ ...own, messageId: null, status: 'failed' })).toBe('delete copy')
})

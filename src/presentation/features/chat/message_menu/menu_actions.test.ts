import { expect, it } from 'vitest'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { sampleMessage } from '../test/sample_conversation'
import { actionsFor } from './menu_actions'

const own = { isMine: true }
const image = { type: 'image' } as const

it.each<[string, Partial<PrivateMessageViewModel>, string]>([
  ['an own text that was seen', { ...own, status: 'seen' }, 'reply edit delete copy'],
  ['an own text that cannot be decrypted', { ...own, decryptionStatus: 'failed' }, 'reply delete'],
  ['an own text, being sent', { ...own, messageId: null, status: 'sending' }, 'cancelSending copy'],
  ['an own text, not confirmed yet', { ...own, messageId: null, status: 'sentToServer' }, 'copy'],
  ['an own text that could not be sent', { ...own, messageId: null, status: 'failed' }, 'retry delete copy'],
  ['an own picture', { ...own, ...image }, 'reply delete'],
  ['an own picture, being sent', { ...own, ...image, messageId: null, status: 'sending' }, 'cancelSending'],
  ['a text of the peer', {}, 'reply delete report copy'],
  ['a text that the peer has sent to another account', { receiverId: 'other' }, 'reply delete copy'],
  ['a timed picture of the peer', { ...image, ttlSeconds: 30 }, 'reply delete'],
  ['a timed picture that was opened', { ...image, ttlSeconds: 30, seenAt: 1 }, 'reply delete report'],
])('for %s, offers $2', (_, values, actions) => {
  expect(actionsFor(sampleMessage(1, 'text', values)).join(' ')).toBe(actions)
})

it('offers no action that writes a message while the user cannot write', () => {
  const offered = (values: Partial<PrivateMessageViewModel>) =>
    actionsFor(sampleMessage(1, 'text', values), false).join(' ')
  expect(offered({ ...own, status: 'seen' })).toBe('delete copy')
  expect(offered({ ...own, messageId: null, status: 'failed' })).toBe('delete copy')
})

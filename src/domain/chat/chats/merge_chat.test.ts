import { expect, it } from 'vitest'
import { FormatException } from '@/core/exceptions/format_exception'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import { plainPayload } from '../messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '../messages/private_message'
import { type Chat, chatPreviewMarkers } from './chat'
import { emptyChat, noPreview, previewOfMessage } from './chat_preview'
import type { RecoveredChat } from './chat_repository'
import { type ChatSources, type ConversationFacts, mergeChat } from './merge_chat'

const { historyCleared, resolving, timed } = chatPreviewMarkers

/** The n-th message, from the peer; its local id is n. */
function message(n: number, changes: Partial<PrivateMessage> = {}): PrivateMessage {
  return createPrivateMessage({
    id: n,
    userAccountId: 'account',
    messageId: messageId(n),
    senderId: 'peer',
    receiverId: 'account',
    type: 'text',
    payload: plainPayload(`text ${n}`),
    sentAt: sentAt(n),
    status: 'sentSuccess',
    ...changes,
  })
}

const draft = (n: number) =>
  message(n, { messageId: null, senderId: 'account', receiverId: 'peer', status: 'sending' })

/** A chat whose preview is a stored message. */
const showing = (shown: PrivateMessage, changes: Partial<Chat> = {}): Chat => ({
  ...emptyChat('account', 'peer'),
  ...previewOfMessage(shown),
  headMessageId: shown.messageId,
  projectionVersion: 7,
  ...changes,
})

/** A chat whose preview is the n-th message, which is not stored here. */
const told = (n: number, changes: Partial<Chat> = {}) =>
  showing(message(n), { typeLocalId: null, ...changes })

const cleared = told(3, { ...noPreview, lastMessage: historyCleared, lastMessageTime: sentAt(3) })

/** What the server's inbox says. `expectedVersion`: the version that the stored chat had when the inbox was asked. */
const inbox = (chat: Chat, expectedVersion?: number): RecoveredChat => ({ chat, expectedVersion })

function merge({
  facts,
  ...sources
}: Partial<Omit<ChatSources, 'facts'>> & { facts?: Partial<ConversationFacts> }) {
  return mergeChat({
    stored: null,
    inbox: null,
    latest: null,
    goneIds: new Set(),
    ...sources,
    facts: {
      unreadMessageCount: 0,
      latestIncomingId: null,
      latestOutgoingId: null,
      deliveredThroughId: null,
      ordinaryHead: undefined,
      coversHistory: () => true,
      ...facts,
    },
  })
}

type Case = [what: string, sources: Partial<ChatSources>, shown: Partial<Chat> | null]

it.each<Case>([
  ['the first message', { latest: message(1) }, showing(message(1), { projectionVersion: 1 })],
  [
    'a newer message',
    { stored: showing(message(1)), latest: message(2) },
    showing(message(2), { projectionVersion: 8 }),
  ],
  [
    'the message before, after the newest one was removed',
    { stored: showing(message(2)), latest: message(1) },
    previewOfMessage(message(1)),
  ],
  ['no message, after the last one was removed', { stored: showing(message(2)) }, noPreview],
  ['an edit', { stored: showing(message(1)), latest: message(1, { revision: 1 }) }, { previewRevision: 1 }],
  ['a draft', { stored: showing(message(1)), latest: draft(2) }, { typeLocalId: 2, lastMessageId: null }],
  [
    'the id of a draft that was acknowledged',
    { stored: showing(draft(2)), latest: message(2) },
    { lastMessageId: messageId(2) },
  ],

  ['a message that only the inbox knows', { inbox: inbox(told(1)) }, told(1, { projectionVersion: 1 })],
  [
    'a message of the inbox, while only an older one is stored',
    { stored: told(2), latest: message(1) },
    told(2),
  ],
  [
    'the stored copy of a message, once it has arrived',
    { stored: told(2), latest: message(2) },
    { typeLocalId: 2 },
  ],
  [
    'a text that was edited before its message arrived',
    { stored: told(2, { previewRevision: 3 }), latest: message(2, { status: 'seen' }) },
    { typeLocalId: null, previewRevision: 3, lastMessageStatus: 'seen' },
  ],
  ['no draft that is older than the message of the inbox', { stored: told(3), latest: draft(2) }, told(3)],
  [
    'the stored message, after the newer one of the inbox was deleted',
    { stored: told(2), latest: message(1), goneIds: new Set([messageId(2)]) },
    { typeLocalId: 1 },
  ],

  [
    'the message of the inbox, if it is newer than the stored one',
    { stored: showing(message(1)), inbox: inbox(told(3)), latest: message(2) },
    { lastMessageId: messageId(3) },
  ],
  [
    'the stored message, if it is newer than that of the inbox',
    { stored: showing(message(1)), inbox: inbox(told(2)), latest: message(3) },
    { typeLocalId: 3 },
  ],
  [
    'no older message, if the chat has changed since the inbox was asked',
    { stored: told(3), inbox: inbox(told(2), 6) },
    told(3),
  ],
  [
    'an earlier message, when the server has deleted the newest',
    { stored: told(3), inbox: inbox(told(2), 7) },
    { lastMessageId: messageId(2), headMessageId: messageId(3) },
  ],
  [
    'a newer message, even if the chat has changed since the inbox was asked',
    { stored: told(2), inbox: inbox(told(3), 6) },
    { lastMessageId: messageId(3) },
  ],
  [
    'no earlier version of an edited message',
    { stored: told(2, { previewRevision: 2 }), inbox: inbox(told(2, { previewRevision: 1 })) },
    told(2, { previewRevision: 2 }),
  ],
  [
    'no message that was deleted here',
    { stored: told(1), inbox: inbox(told(2)), goneIds: new Set([messageId(2)]) },
    { lastMessageId: messageId(1) },
  ],
  [
    'that the inbox has not found its message yet',
    { inbox: inbox(told(2, { ...noPreview, lastMessage: resolving })) },
    { lastMessage: resolving },
  ],
  ['that it was cleared', { stored: cleared, inbox: inbox(told(3, noPreview)) }, cleared],
  ['nothing at all, if it was deleted after the inbox was asked', { inbox: inbox(told(2), 7) }, null],
  [
    'nothing at all, if its only message was deleted',
    { inbox: inbox(told(2)), goneIds: new Set([messageId(2)]) },
    null,
  ],
])('a chat shows %s', (_, sources, shown) => {
  const { chat } = merge(sources)
  if (shown === null) expect(chat).toBeNull()
  else expect(chat).toMatchObject(shown)
})

it('raises the version of a chat only if something else changes', () => {
  const stored = showing(message(1))
  expect(merge({ stored, latest: message(1) }).chat).toBe(stored)
  expect(merge({ stored, latest: message(1), facts: { unreadMessageCount: 1 } }).chat).toEqual({
    ...stored,
    unreadMessageCount: 1,
    projectionVersion: 8,
  })
})

it.each<[what: string, changes: Parameters<typeof merge>[0], isPending: boolean]>([
  ['not even a preview can be shown', {}, true],
  ['only an earlier message was delivered', { facts: { deliveredThroughId: messageId(1) } }, true],
  ['the chat shows a newer draft', { latest: draft(3) }, true],
  ['the message was delivered', { facts: { deliveredThroughId: messageId(2) } }, false],
  [
    'the message is stored here, whatever the server knows',
    { facts: { latestIncomingId: messageId(2) } },
    false,
  ],
  ['the list shows its preview', { inbox: inbox(told(2, { hasPendingDelivery: true }), 7) }, false],
  ['the message was deleted or cleared', { goneIds: new Set([messageId(2)]) }, false],
  [
    'the server says that all messages have arrived',
    { inbox: inbox(told(2, { lastMessage: resolving }), 7) },
    false,
  ],
])('knows whether a message is still awaited: %s', (_, changes, isPending) => {
  const announced = { latestIncomingMessageId: messageId(2), hasPendingDelivery: true }
  const waiting = told(2, { ...announced, lastMessage: resolving })
  const merged = merge({ stored: waiting, inbox: inbox(waiting, 7), latest: message(1), ...changes }).chat
  expect(merged?.hasPendingDelivery).toBe(isPending)
})

it('stops waiting for a message that was removed on the server before it arrived', () => {
  const announced = { latestIncomingMessageId: messageId(3), headMessageId: messageId(3) }
  const stored = told(3, { ...announced, hasPendingDelivery: true })
  const emptied = told(1, { ...announced, latestIncomingMessageId: messageId(1) })
  const merged = merge({ stored, inbox: inbox(emptied, 7), latest: message(1) }).chat
  expect(merged?.hasPendingDelivery).toBe(false)
})

it('needs more history if the stored one does not reach the newest message that is not timed', () => {
  const after = (sources: Partial<ChatSources>, latestIncomingId: string | null = null) => {
    const facts = {
      latestIncomingId,
      ordinaryHead: messageId(1),
      coversHistory: (id: string) => id === messageId(1),
    }
    const { chat, ordinaryHead, confirmedHead } = merge({ stored: told(1), ...sources, facts })
    return [chat?.historySyncNeeded, ordinaryHead, confirmedHead]
  }
  expect(after({ latest: message(2) }, messageId(2))).toEqual([true, messageId(2), null])
  expect(after({ inbox: inbox(told(2, { lastMessage: timed })) })).toEqual([false, undefined, null])
  // The inbox also proves that the server has this message.
  expect(after({ inbox: inbox(told(2)) })).toEqual([true, messageId(2), messageId(2)])
  expect(after({ inbox: { chat: told(2), ordinaryHead: null } })).toEqual([false, null, null])
})

it('throws for a message id that cannot be put in order', () => {
  expect(() => merge({ inbox: inbox(told(1, { latestIncomingMessageId: 'x' })) })).toThrow(FormatException)
})

/*
 * Runs `mergeChat` on small built chats and checks the chat that comes out, with no database or
 * mocks. Numbers stand for messages: the builders turn n into a local id, a server id and a time,
 * so a larger n is later in all of them. Each case goes through `merge`, which fills in quiet
 * defaults for the facts that it leaves out. The first table passes no recovery, as for something
 * that has just happened, and the second does, as for what the inbox tells. The remaining tests
 * cover pending delivery, the need for history and malformed ids.
 */
import { describe, expect, it } from 'vitest'
import { FormatException } from '@/core/exceptions/format_exception'
import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { messageId, sentAt } from '@/domain/value_objects/test/sample_ids'
import { emptyChat } from './chat_message_projection'
import type { ConversationFacts, Recovery } from './chat_news'
import { type ChatMerge, mergeChat } from './merge_chat'

const account = 'account'
/**
 * Sender of the received messages and `peerId` of the sample chats alike: `choosePreview` counts a
 * message as incoming only when the two are equal.
 */
const peer = 'peer'

/** The n-th message, from the peer; its local id is n. */
function message(n: number, changes: Partial<PrivateMessage> = {}): PrivateMessage {
  // `changes` is spread last, so a case can replace any default, even the ids derived from n.
  return createPrivateMessage({
    id: n,
    userAccountId: account,
    messageId: messageId(n),
    senderId: peer,
    receiverId: account,
    type: 'text',
    payload: plainPayload(`text ${n}`),
    sentAt: sentAt(n),
    status: 'sentSuccess',
    ...changes,
  })
}

/**
 * Both ends are swapped, so `choosePreview` finds no incoming id and the message by itself leaves
 * `latestIncomingMessageId` and the pending delivery alone.
 */
const own = (n: number, changes: Partial<PrivateMessage> = {}) =>
  message(n, { senderId: account, receiverId: peer, ...changes })

/** A chat that shows the n-th message. */
function showing(n: number, changes: Partial<Chat> = {}): Chat {
  // Version 7 is what `isCurrent` and `isOutdated` are measured against, and any real change to
  // such a chat gives version 8.
  return {
    ...emptyChat(account, peer),
    typeLocalId: n,
    lastMessageId: messageId(n),
    headMessageId: messageId(n),
    lastMessage: `preview ${n}`,
    lastMessageTime: sentAt(n),
    projectionVersion: 7,
    ...changes,
  }
}

/** A chat that shows an own message that the server does not know yet; the n-th is the newest that it knows. */
const sending = (n: number, head: number | null, changes: Partial<Chat> = {}) =>
  showing(n, {
    lastMessageId: null,
    headMessageId: head === null ? null : messageId(head),
    lastMessageStatus: 'sending',
    ...changes,
  })

/**
 * Without a server id the draft still matches news whose `lastMessageId` is null, so the chat goes
 * on naming it by its local id.
 */
const draft = (n: number) => own(n, { messageId: null, status: 'sending' })

interface Case {
  stored: Chat | null
  news: Chat
  /**
   * Left out, it becomes null, which is not the same as `{}`: an empty recovery still marks the
   * news as coming from the inbox.
   */
  recovery?: Recovery
  /**
   * The stored message found under the local id of the news. Without it the preview loses its
   * `typeLocalId`, and live news that has no server id either is dropped.
   */
  message?: PrivateMessage
  facts?: Partial<ConversationFacts>
}

/**
 * The default `ordinaryHead` is the message that the stored chat shows. With no stored chat it is
 * undefined, which means that nobody has said, and not that there is none.
 */
function merge({ stored, news, recovery, facts, ...given }: Case): ChatMerge {
  return mergeChat({
    stored,
    proposed: news,
    recovery: recovery ?? null,
    facts: {
      message: given.message ?? null,
      isHidden: false,
      unreadMessageCount: 0,
      deliveredThroughMessageId: null,
      ordinaryHead: stored?.lastMessageId,
      isCleared: () => false,
      // With all history covered, `historySyncNeeded` stays false unless a case replaces this.
      coversHistory: () => true,
      now: sentAt(100),
      ...facts,
    },
  })
}

const { timed, historyCleared } = chatPreviewMarkers
/**
 * Decides whether the inbox may move a preview back. With message 3 shown and 2 told under the
 * same head 3, the order is a tie and 2 is earlier: version 7 matches the stored chat and 2 is
 * taken over, whereas 6 is refused.
 */
const isCurrent = { expectedVersion: 7 }
const isOutdated = { expectedVersion: 6 }
const nothing = { typeLocalId: null, lastMessageId: null, lastMessage: '' }

describe('the chat after news of', () => {
  it.each<[news: string, given: Case, then: Partial<Chat> | 'unchanged']>([
    [
      'the first message',
      { stored: null, news: showing(1), message: message(1), facts: { unreadMessageCount: 1 } },
      {
        projectionVersion: 1,
        latestIncomingMessageId: messageId(1),
        hasPendingDelivery: true,
        unreadMessageCount: 1,
      },
    ],
    [
      'a newer message',
      { stored: showing(1), news: showing(2), message: message(2) },
      { lastMessageId: messageId(2), headMessageId: messageId(2), projectionVersion: 8 },
    ],
    [
      'an earlier message, which still counts as received and unread',
      { stored: showing(2), news: showing(1), message: message(1), facts: { unreadMessageCount: 2 } },
      {
        ...showing(2),
        latestIncomingMessageId: messageId(1),
        hasPendingDelivery: true,
        unreadMessageCount: 2,
        projectionVersion: 8,
      },
    ],
    ['an earlier own message', { stored: showing(2), news: showing(1), message: own(1) }, 'unchanged'],
    ['the same message', { stored: showing(1), news: showing(1), message: own(1) }, 'unchanged'],
    [
      'an edit',
      { stored: showing(1), news: showing(1, { previewRevision: 1, lastMessage: 'new' }), message: own(1) },
      { lastMessage: 'new' },
    ],
    [
      'an earlier edit',
      {
        stored: showing(1, { previewRevision: 2 }),
        news: showing(1, { previewRevision: 1 }),
        message: own(1),
      },
      'unchanged',
    ],
    [
      'the acknowledgement of a message that was seen',
      { stored: showing(1, { lastMessageStatus: 'seen' }), news: showing(1), message: own(1) },
      'unchanged',
    ],
    [
      'the sending of a message that was acknowledged',
      { stored: showing(1), news: sending(1, null), message: own(1) },
      'unchanged',
    ],
    [
      'a draft',
      { stored: showing(1), news: sending(2, 1), message: draft(2) },
      { lastMessageId: null, typeLocalId: 2 },
    ],
    ['the next draft', { stored: sending(2, 1), news: sending(3, 1), message: draft(3) }, { typeLocalId: 3 }],
    ['an earlier draft', { stored: sending(3, 1), news: sending(2, 1), message: draft(2) }, 'unchanged'],
    [
      'the acknowledgement of the draft',
      { stored: sending(2, 1), news: showing(2), message: own(2) },
      { lastMessageId: messageId(2), lastMessageStatus: 'sentSuccess' },
    ],
    [
      'a message under an id in other letters',
      { stored: null, news: showing(1, { lastMessageId: messageId(1).toUpperCase() }), message: message(1) },
      { lastMessageId: messageId(1), typeLocalId: 1 },
    ],
    [
      'another message than the local id says',
      { stored: null, news: showing(2, { typeLocalId: 1 }), message: message(1) },
      { lastMessageId: messageId(2), typeLocalId: null },
    ],
    ['a message that is gone', { stored: showing(1), news: sending(2, 2) }, 'unchanged'],
    [
      'a message that was deleted here',
      { stored: showing(1), news: showing(2), message: message(2), facts: { isHidden: true } },
      'unchanged',
    ],
  ])('%s', (_, given, then) => {
    const { chat } = merge(given)
    // Identity is checked, not equality: `change` answers the stored object itself when no field
    // differs, so the version does not rise. News may be accepted and still end here: an
    // acknowledgement of a seen message is taken over, but `whatStays` keeps `seen`.
    if (then === 'unchanged') expect(chat).toBe(given.stored)
    else expect(chat).toMatchObject(then)
  })

  it.each<[inbox: string, given: Case, then: Partial<Chat> | 'unchanged']>([
    [
      'a newer message; the name is better known here',
      { stored: showing(1, { name: 'Sara' }), news: showing(2, { name: '' }) },
      { lastMessageId: messageId(2), name: 'Sara' },
    ],
    [
      'an earlier message, because the newest was deleted',
      { stored: showing(3), news: showing(2, { headMessageId: messageId(3) }), recovery: isCurrent },
      { lastMessageId: messageId(2), headMessageId: messageId(3) },
    ],
    [
      'an earlier message, from before the chat changed',
      { stored: showing(3), news: showing(2, { headMessageId: messageId(3) }), recovery: isOutdated },
      'unchanged',
    ],
    ['what the chat shows, without a draft', { stored: sending(2, 1), news: showing(1) }, 'unchanged'],
    [
      'a draft whose acknowledgement the chat has missed',
      {
        stored: sending(2, 1),
        news: showing(2, { lastMessage: 'of the server' }),
        message: own(2, { status: 'seen' }),
        recovery: { reconcilePendingPreview: true },
      },
      {
        lastMessageId: messageId(2),
        lastMessageStatus: 'seen',
        lastMessage: expect.stringContaining('text 2'),
      },
    ],
    [
      'a message that was deleted here',
      { stored: showing(1), news: showing(2, { lastMessage: timed }), facts: { isHidden: true } },
      { lastMessageId: messageId(1), lastMessage: 'preview 1', headMessageId: messageId(2) },
    ],
    [
      'nothing, after the chat was cleared',
      {
        stored: showing(1, { ...nothing, lastMessage: historyCleared }),
        news: showing(2, { ...nothing, lastMessageTime: 0 }),
      },
      { lastMessage: historyCleared, lastMessageTime: sentAt(1), headMessageId: messageId(2) },
    ],
  ])('the inbox that shows %s', (_, given, then) => {
    // The empty recovery comes first so that a case can bring its own. Having no
    // `expectedVersion`, it counts as up to date.
    const { chat } = merge({ recovery: {}, ...given })
    if (then === 'unchanged') expect(chat).toBe(given.stored)
    else expect(chat).toMatchObject(then)
  })
})

it.each<[latest: number, delivered: number, clearedThrough: number, isPending: boolean]>([
  [2, 0, 0, true],
  [2, 1, 0, true],
  [2, 2, 0, false],
  [2, 1, 2, false],
])(
  'message %s, when %s is delivered and %s cleared, waits for its delivery: %s',
  (latest, delivered, clearedThrough, isPending) => {
    // The shown message is an own one, so the latest incoming id comes from the news alone. A
    // message 3 from the peer would take the place of `latest`.
    const { chat } = merge({
      stored: null,
      news: showing(3, { latestIncomingMessageId: messageId(latest) }),
      message: own(3),
      facts: {
        deliveredThroughMessageId: delivered ? messageId(delivered) : null,
        // Matches one id only, which is enough as only the latest incoming message is asked about.
        // In the last row 2 is later than the delivered 1, yet nothing waits because 2 is cleared.
        isCleared: (id) => id === messageId(clearedThrough),
      },
    })
    expect(chat?.hasPendingDelivery).toBe(isPending)
  },
)

it('fetches history when it does not reach the newest message that is not timed', () => {
  // History reaches message 1 only, so a head of 2 has to be fetched.
  const facts = { coversHistory: (id: string) => id === messageId(1) }
  const after = (given: Case) => {
    const { chat, ordinaryHead, confirmedHead } = merge({ facts, ...given })
    return [chat?.historySyncNeeded, ordinaryHead, confirmedHead]
  }
  const stored = showing(1)
  expect(after({ stored, news: showing(2), message: message(2) })).toEqual([true, messageId(2), null])
  // A timed message does not become the ordinary head: it stays at 1, which is covered, and
  // undefined says that there is nothing new to remember.
  expect(after({ stored, news: showing(2, { lastMessage: timed }) })).toEqual([false, undefined, null])
  // The inbox also proves that the server has the message.
  expect(after({ stored, news: showing(2), recovery: {} })).toEqual([true, messageId(2), messageId(2)])
  // Null states that no ordinary message is left. As version 7 is current, it overrides the known
  // head 1, and null is answered to be remembered, unlike the undefined above.
  const none = { ordinaryHead: null, expectedVersion: 7 }
  expect(after({ stored, news: showing(2), recovery: none })).toEqual([false, null, null])
})

it('refuses an id that has no place in the order', () => {
  // `checkPositions` throws before a preview is chosen, so even an id that is not the one shown
  // stops the merge.
  expect(() => merge({ stored: null, news: showing(1, { latestIncomingMessageId: 'x' }) })).toThrow(
    FormatException,
  )
})

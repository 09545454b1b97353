import { EMPTY, NEVER, Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { messageId } from '@/domain/test/sample_ids'
import { initialState, type PrivateMessageState } from '../private_message_state'
import { storedMessage } from '../test/shown_message'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { OpenedMessages } from './opened_messages'
import { Timeline } from './timeline'

const pause = () => new Promise((resolve) => setTimeout(resolve))

/** A chat with stored messages. When they are read, their decryption waits until the test calls `open` or `openAll`. */
function setUp(...stored: PrivateMessage[]) {
  let state: PrivateMessageState = initialState
  const database = new Map(stored.map((message) => [message.id ?? 0, message]))
  const changedIds = new Subject<ReadonlySet<number>>()
  const opening: (() => void)[] = []
  const sync = { ...emptySyncState('n') }
  const newestFirst = () => [...database.values()].sort((a, b) => (b.id ?? 0) - (a.id ?? 0))
  const chat: ChatContext = {
    conversation: { accountId: 'me', peerId: 'peer' },
    isClosed: false,
    get state() {
      return state
    },
    patch: (changes) => {
      state = { ...state, ...changes }
    },
    announce: () => {},
    tell: () => {},
    own: () => {},
    changes: EMPTY,
    begin: () => () => true,
  }
  const services: Pick<ChatServices, 'messages' | 'conversations' | 'decryption' | 'events'> = {
    events: { on: () => NEVER },
    messages: {
      changedIds,
      getMessages: async () => newestFirst(),
      getUnreadCount: async () => 0,
      getFirstUnread: async () => null,
      getVisible: async (_, ids) => [...ids].flatMap((id) => database.get(id) ?? []),
      getReplyTargets: async (_, ids) => newestFirst().filter((m) => [...ids].includes(m.messageId ?? '')),
      getGone: async () => new Set(),
    },
    conversations: { syncState: async () => ({ ...sync }), watchHistoryRecoveryNeeded: () => NEVER },
    decryption: {
      call: (messages) =>
        new Promise((resolve) => {
          const opened = messages.map((message) => {
            return { message, status: 'success', quoteStatus: 'success' } as const
          })
          if (opened.length > 0) opening.push(() => resolve(opened))
          else resolve([])
        }),
    },
  }
  const opened = new OpenedMessages(chat, { show: async () => {} }, services)
  const timeline = new Timeline(chat, opened, services)
  return {
    timeline,
    sync,
    texts: () => state.messages.map(({ payload }) => payload.content),
    quotes: () => state.messages.map(({ repliedMessage }) => repliedMessage?.payload.content),
    get messages() {
      return state.messages
    },
    store(message: PrivateMessage) {
      database.set(message.id ?? 0, message)
      changedIds.next(new Set([message.id ?? 0]))
    },
    remove(id: number) {
      database.delete(id)
      changedIds.next(new Set([id]))
    },
    /** Finishes the decryption for one of the waiting readings, by its place in the queue. */
    async open(place = 0) {
      await expect.poll(() => opening.length).toBeGreaterThan(place)
      opening.splice(place, 1)[0]?.()
      await pause()
    },
    async openAll() {
      do {
        opening.shift()?.()
        await pause()
      } while (opening.length > 0)
    },
  }
}

const text = (n: number, content: string) => storedMessage(n, { payload: plainPayload(content) })

it('shows the last version of each message, in whatever order the readings are decrypted', async () => {
  const chat = setUp(text(3, 'three'), text(4, 'four'))
  void chat.timeline.readNewest()
  await chat.open()
  const [four, three] = chat.messages
  chat.store(text(4, 'four, edited'))
  chat.store(text(4, 'four, edited twice'))
  chat.store(text(5, 'five'))
  chat.remove(5)
  await chat.open(1)
  await chat.open(0)
  await chat.open(0)
  expect(chat.texts()).toEqual(['four, edited twice', 'three'])
  expect([chat.messages[0] === four, chat.messages[1] === three]).toEqual([false, true])
})

it('shows the last version of a message that changes while its page is being decrypted', async () => {
  const chat = setUp(text(3, 'three'))
  void chat.timeline.readNewest()
  await chat.open()
  const [oldest] = chat.messages
  const page = [text(2, 'two'), text(1, 'one')]
  if (oldest) void chat.timeline.addPage(chat.timeline.beginReading(), page, oldest)
  chat.store(text(2, 'two, edited'))
  chat.remove(1)
  await chat.openAll()
  expect(chat.texts()).toEqual(['three', 'two, edited'])
})

it('shows no messages before a gap, even if they were read before it was known or are stored later', async () => {
  const chat = setUp(text(1, 'one'), text(3, 'three'))
  void chat.timeline.readNewest()
  await chat.open()
  expect(chat.texts()).toEqual(['three', 'one'])
  chat.store(text(4, 'four'))
  await pause()
  Object.assign(chat.sync, { gapBefore: messageId(8) })
  chat.store(text(8, 'eight'))
  await chat.open(1)
  expect(chat.texts()).toEqual(['eight'])
  // This reading started before the gap was known.
  await chat.open()
  expect(chat.texts()).toEqual(['eight'])
  chat.store(text(7, 'seven'))
  await chat.openAll()
  expect(chat.texts()).toEqual(['eight'])
  const [oldest] = chat.messages
  if (oldest) void chat.timeline.addPage(chat.timeline.beginReading(), [text(7, 'seven')], oldest)
  await chat.openAll()
  expect(chat.texts()).toEqual(['eight', 'seven'])
})

it('adds the messages that follow an own one, once the server has moved that one further back', async () => {
  const draft = text(5, 'mine')
  const chat = setUp({ ...draft, messageId: null, sentAt: Date.now() })
  void chat.timeline.readNewest()
  await chat.open()
  chat.store(text(3, 'theirs'))
  await chat.openAll()
  expect(chat.texts()).toEqual(['mine'])
  chat.store({ ...draft, messageId: messageId(2) })
  await chat.openAll()
  expect(chat.texts()).toEqual(['theirs', 'mine'])
})

it('keeps the quote of a timed message up to date, even if that message arrives after the reply', async () => {
  const stub = {
    messageId: messageId(1),
    senderId: 'peer',
    messageType: 'text',
    sendDateTime: 1,
    value: null,
  } as const
  const quoted = storedMessage(1, { ttlSeconds: 30, payload: plainPayload('words') })
  const chat = setUp(storedMessage(2, { replyStub: stub }))
  void chat.timeline.readNewest()
  await chat.openAll()
  expect(chat.quotes()).toEqual([undefined])
  chat.store(quoted)
  await chat.openAll()
  expect(chat.quotes()).toEqual(['words'])
  chat.store({ ...quoted, payload: plainPayload('other words') })
  await chat.openAll()
  expect(chat.quotes()).toEqual(['other words'])
  chat.remove(1)
  await chat.openAll()
  expect(chat.quotes()).toEqual([undefined])
})

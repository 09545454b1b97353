/*
 * Checks how a page of history from the server is merged into the local database. `open` starts a
 * request on an empty database and hands out a builder for pages that fit it, and each test
 * changes one thing: the page, the rows that are already there, or whether the page is still
 * wanted. The tests then look at the returned messages, the number of rows and the saved sync
 * state.
 */
import { describe, expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import type { HistoryPage } from '@/domain/chat/history/history_page'
import type { HistoryRequest } from '@/domain/chat/history/history_request'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  clearThrough,
  conversation,
  peerId,
  receivedMessage,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { PrivateMessageReader } from '../messages/private_message_reader'
import { ConversationSyncRepositoryImpl } from './conversation_sync_repository_impl'

/**
 * A message from the peer by default. The changes come last, so they can also turn the direction
 * round for own messages.
 */
const received = (n: number, changes: Partial<PrivateMessage> = {}) =>
  createPrivateMessage({
    userAccountId: accountId,
    messageId: messageId(n),
    senderId: peerId,
    receiverId: accountId,
    type: 'text',
    payload: plainPayload('hello'),
    sentAt: sentAt(n),
    status: 'sentSuccess',
    ...changes,
  })

const request: HistoryRequest = {
  ...conversation,
  sessionId: 's',
  epoch: 'e',
  expectedHead: null,
  mode: 'latest',
  snapshot: null,
}

async function open() {
  const database = openMemoryAppDatabase()
  const guard = new DefaultGuard({ capture: () => {} })
  const reader = new PrivateMessageReader(guard)
  const histories = new ConversationSyncRepositoryImpl(database, reader, { now: () => 0 }, guard)
  const namespace = await histories.databaseNamespace(accountId)
  // The pages below belong to this request: they carry the same session id, and the first has
  // index 0.
  await histories.startHistoryRequest(request)
  // The state claims that 5 to 9 are covered, whichever messages the page holds. It needs the
  // namespace of this database, since a state with another one is refused.
  const page = (messages: PrivateMessage[], changes: Partial<HistoryPage> = {}): HistoryPage => ({
    ...conversation,
    sessionId: 's',
    pageIndex: 0,
    messages,
    state: { ...emptySyncState(namespace), ranges: [[messageId(5), messageId(9)]] },
    evidence: { reachedHead: true, head: null },
    ...changes,
  })
  // Gives the number of stored rows, not their ids.
  const ids = async () => (await database.all('SELECT id,message_id FROM private_messages')).length
  return { database, histories, namespace, page, ids }
}

const always = () => true

describe('a page of history', () => {
  it('is stored, and updates the sync state and the chat', async () => {
    const { database, histories, page } = await open()
    await storeChat(database, { last_message_id: messageId(7), history_sync_needed: true })
    const stored = await histories.reconcileHistory(page([received(7), received(6)]), always)
    // Local ids follow the order of the page, so the newer message 7 gets 1 and message 6 gets 2.
    expect(stored.map(({ id, messageId }) => [id, messageId])).toEqual([
      [1, messageId(7)],
      [2, messageId(6)],
    ])
    expect((await histories.syncState(conversation)).ranges).toEqual([[messageId(5), messageId(9)]])
    expect(await database.first('SELECT history_sync_needed,unread_message_count FROM chats')).toEqual({
      history_sync_needed: 0,
      unread_message_count: 0,
    })
  })

  it('is stored without messages that were cleared', async () => {
    const { database, histories, page } = await open()
    // Everything up to 6 was cleared, so the page must not bring 6 back, while 7 is stored.
    await clearThrough(database, 6)
    const stored = await histories.reconcileHistory(page([received(7), received(6)]), always)
    expect(stored.map(({ messageId }) => messageId)).toEqual([messageId(7)])
  })

  it.each<[name: string, refusal: (of: Awaited<ReturnType<typeof open>>) => Promise<unknown>]>([
    [
      'that is not wanted any more',
      async ({ histories, page }) => {
        // Says yes twice and no at the third question (2, 1, then 0). The page is thus dropped
        // when work on it has already begun, and nothing of it may remain.
        let answers = 3
        await histories.reconcileHistory(page([received(7)]), () => --answers > 0)
      },
    ],
    ['out of order', ({ histories, page }) => histories.reconcileHistory(page([], { pageIndex: 1 }), always)],
    [
      'for another database',
      ({ histories, page }) => histories.reconcileHistory(page([], { state: emptySyncState('old') }), always),
    ],
  ])('%s is refused as obsolete, and nothing is stored', async (_, refused) => {
    const all = await open()
    await expect(refused(all)).rejects.toThrow(ObsoleteWorkException)
    expect(await all.ids()).toBe(0)
    // The right page can still be stored afterwards.
    await all.histories.reconcileHistory(all.page([received(7)]), always)
    // A refused page does not use up its place: index 0 is still accepted for the same request.
    expect(await all.ids()).toBe(1)
  })

  it('with a message of another conversation is refused as a whole', async () => {
    const { histories, ids, page } = await open()
    // The first message is fine and only the second has a foreign sender, so the empty table shows
    // that a page is stored completely or not at all.
    const messages = [received(7), received(6, { senderId: 'c'.repeat(36) })]
    await expect(histories.reconcileHistory(page(messages), always)).rejects.toThrow('Wrong history')
    expect(await ids()).toBe(0)
  })
})

describe('an own message in the history', () => {
  const own = { senderId: accountId, receiverId: peerId }

  // A client key joins the namespace and the local id of the draft, so `:1` points to the row
  // stored below. If any part does not match, the message becomes a second row.
  it.each<[name: string, keyOf: (namespace: string) => string | null, rows: number]>([
    ['confirms the draft that it was', (namespace) => `${namespace}:1`, 1],
    ['of another installation is another message', () => 'old:1', 2],
    ['with an invalid client key is another message', (namespace) => `${namespace}:x`, 2],
    ['without a client key is another message', () => null, 2],
  ])('%s', async (_, keyOf, rows) => {
    const { database, histories, ids, namespace, page } = await open()
    await storeMessage(database, sentMessage(7, { message_id: null, status: 1 }))
    const message = received(7, { ...own, clientKey: keyOf(namespace) })
    const stored = await histories.reconcileHistory(page([message]), always)
    // One number serves for both checks: a confirmed draft keeps id 1 in a table of one row, and a
    // separate message gets id 2 in a table of two.
    expect([stored[0]?.id, await ids()]).toEqual([rows, rows])
  })

  // Row 1 is the draft and row 2 the same message with its server id. The key links them, and the
  // draft's row is the one that survives, so its local id stays valid.
  it('is stored once, even if a copy of it came first', async () => {
    const { database, histories, ids, namespace, page } = await open()
    await storeMessage(database, sentMessage(7, { message_id: null, status: 1 }))
    await storeMessage(database, sentMessage(7))
    const message = received(7, { ...own, clientKey: `${namespace}:1` })
    expect(await histories.reconcileHistory(page([message]), always)).toMatchObject([{ id: 1 }])
    expect(await ids()).toBe(1)
  })
})

// Message 2 lies below the page's range, so what is between 2 and 5 is unknown and the gap starts
// at 2. There is no gap if the page completes the history, or if the stored message 6 is inside
// the range.
it.each<[stored: number, isWhole: boolean, gapLower: number | null]>([
  [2, false, 2],
  [2, true, null],
  [6, false, null],
])(
  'if message %s is stored, a page with 5–9 (the whole history: %s) leaves a gap from %s',
  async (stored, isWhole, gapLower) => {
    const { database, histories, page } = await open()
    await storeMessage(database, receivedMessage(stored))
    // An empty page is built only to get its default state, which is then varied.
    const { state } = page([])
    await histories.reconcileHistory(
      page([received(7)], { state: { ...state, historyExhausted: isWhole } }),
      always,
    )
    const { gapLower: gap, ranges } = await histories.syncState(conversation)
    // With a gap there are two separate ranges, and without one a single range is left.
    expect([gap, ranges.length]).toEqual(gapLower ? [messageId(gapLower), 2] : [null, 1])
  },
)

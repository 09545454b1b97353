/*
 * Checks how received messages turn into a position that the server must be told, and how the
 * server's confirmed position, the frontier, settles that debt. The tests go through
 * `OrdinaryDeliveryDao` on a fresh in-memory database and read the result from `pending`,
 * `knownFrontier` and the chat row. The last group follows a scan over several pages, which is
 * kept as a continuation and the first message found.
 */
import { describe, expect, it } from 'vitest'
import type { DeliveryPage } from '@/domain/chat/messages/delivery_page'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { ChatRow } from '@/infrastructure/database/tables/chats'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { OrdinaryDeliveryDao } from './ordinary_delivery_dao'

const open = () => {
  const database = openMemoryAppDatabase()
  return { database, deliveries: new OrdinaryDeliveryDao(database) }
}

/**
 * Reads the row directly, so flags appear as SQLite stores them, 1 or 0 instead of true or false.
 */
const chat = async (database: AppDatabase) => {
  const row = await database.first<ChatRow>('SELECT * FROM chats')
  return [row?.delivered_through_message_id, row?.has_pending_delivery, row?.projection_version]
}

/**
 * The frontier is null, so a page made here brings no confirmation from the server.
 */
const page = (first: number, through: number, continuation: string | null): DeliveryPage => ({
  ...conversation,
  continuation,
  firstMessageId: messageId(first),
  throughMessageId: messageId(through),
  frontier: null,
})

it.each([
  ['an own message', sentMessage(1)],
  ['a timed message', receivedMessage(1, { ttl_seconds: 5 })],
  ['a message without a position', receivedMessage(1, { server_order_key: null })],
])('does not queue an acknowledgement up to %s', async (_, message) => {
  const { database, deliveries } = open()
  expect(await deliveries.noteReceived(await storeMessage(database, message))).toBe(false)
  expect(await deliveries.pending(accountId)).toEqual([])
})

describe('the position that the server must be told', () => {
  type Step = ['received' | 'confirmed', n: number]
  // Both positions only move forward, and a position is owed only while it lies beyond the
  // frontier. After received 2, confirmed 1, received 4 and confirmed 3, position 4 is still owed.
  // If 3 is confirmed first, receiving 2 later owes nothing.
  it.each<[steps: Step[], owed: number | null, frontier: number | null]>([
    [[['received', 2]], 2, null],
    [
      [
        ['received', 2],
        ['received', 1],
      ],
      2,
      null,
    ],
    [
      [
        ['received', 2],
        ['confirmed', 1],
      ],
      2,
      1,
    ],
    [
      [
        ['received', 2],
        ['confirmed', 2],
      ],
      null,
      2,
    ],
    [
      [
        ['confirmed', 3],
        ['received', 2],
      ],
      null,
      3,
    ],
    [
      [
        ['confirmed', 3],
        ['confirmed', 1],
        ['received', 2],
      ],
      null,
      3,
    ],
    [
      [
        ['received', 2],
        ['confirmed', 1],
        ['received', 4],
        ['confirmed', 3],
      ],
      4,
      3,
    ],
  ])('after %j', async (steps, owed, frontier) => {
    const { deliveries } = open()
    for (const [what, n] of steps) {
      if (what === 'received') await deliveries.notePosition(conversation, messageId(n))
      else await deliveries.applyFrontier(conversation, messageId(n))
    }
    const expected = owed === null ? [] : [{ peerId, messageId: messageId(owed) }]
    expect(await deliveries.pending(accountId)).toEqual(expected)
    expect(await deliveries.knownFrontier(conversation)).toBe(frontier && messageId(frontier))
  })
})

// The newest incoming message is 5, so confirming 3 leaves the delivery pending. The older
// position 2 changes nothing, not even the version.
it('the chat follows the acknowledged position, which never moves back, and does not wait for a cleared message', async () => {
  const { database, deliveries } = open()
  await storeChat(database, { latest_incoming_message_id: messageId(5), has_pending_delivery: true })
  await deliveries.applyFrontier(conversation, messageId(3))
  expect(await chat(database)).toEqual([messageId(3), 1, 1])
  await deliveries.applyFrontier(conversation, messageId(2))
  expect(await chat(database)).toEqual([messageId(3), 1, 1])
  await clearThrough(database, 5)
  // The same position as before, yet the chat has to be updated: message 5 is cleared now, so
  // nothing is left to wait for. The flag falls to 0 and the version rises to 2.
  await deliveries.applyFrontier(conversation, messageId(3))
  expect(await chat(database)).toEqual([messageId(3), 0, 2])
})

describe('a scan for messages that waited on the server', () => {
  const scan = (deliveries: OrdinaryDeliveryDao) =>
    Promise.all([deliveries.continuation(conversation), deliveries.firstOfflineMessage(conversation)])

  it('remembers where it began and where it goes on, until its last page', async () => {
    const { deliveries } = open()
    await deliveries.notePage(page(1, 2, 'second'))
    await deliveries.notePage(page(3, 4, 'third'))
    expect(await scan(deliveries)).toEqual(['third', messageId(1)])
    // The scan has moved on to 'third', so discarding the outdated 'second' must have no effect.
    // Otherwise a late answer about an old page could stop a scan that is still going on.
    await deliveries.discardContinuation(conversation, 'second')
    expect(await scan(deliveries)).toEqual(['third', messageId(1)])
    // Discarding the present continuation forgets where to go on, but keeps message 1 as the place
    // where the scan began.
    await deliveries.discardContinuation(conversation, 'third')
    expect(await scan(deliveries)).toEqual([null, messageId(1)])
    // A page without a continuation ends the scan, and its beginning is forgotten too. What
    // remains is the acknowledgement up to message 6, the end of this page.
    await deliveries.notePage(page(5, 6, null))
    expect(await scan(deliveries)).toEqual([null, null])
    expect(await deliveries.pending(accountId)).toEqual([{ peerId, messageId: messageId(6) }])
  })
})

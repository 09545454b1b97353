/*
 * Checks how own messages without an acknowledgement are found and marked as failed. Each case is
 * a string of letters that `store` turns into rows, so the position of a letter, counted from 1,
 * is the local id that the expectations use.
 */
import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  conversation,
  messageId,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { UnacknowledgedMessageDao } from './unacknowledged_message_dao'

/** Stores an own message for each letter: acknowledged (a), waiting for its acknowledgement (w) or failed (f). */
async function store(messages: string) {
  const database = openMemoryAppDatabase()
  // The letter a has no entry here, so `sentMessage` keeps its defaults, which include a message
  // id.
  const columns: Record<string, Partial<NewPrivateMessage>> = {
    w: { message_id: null, status: 1 },
    f: { message_id: null, status: 5 },
  }
  await database.transaction(async () => {
    for (const [i, letter] of [...messages].entries()) {
      await storeMessage(database, sentMessage(i + 1, columns[letter]))
    }
  })
  return new UnacknowledgedMessageDao(database)
}

// A bound is the nearest acknowledged message, or null if that side has none. A failed message
// splits a run but is no bound itself, so "awfwa" gives the same gap twice. In the last case w is
// 4, the failed ones are 5 to 154, and the next a is 155.
it.each<[messages: string, gaps: [start: number | null, end: number | null][]]>([
  ['aaa', []],
  ['awwwa', [[1, 5]]],
  [
    'waw',
    [
      [null, 2],
      [2, null],
    ],
  ],
  [
    'awfwa',
    [
      [1, 5],
      [1, 5],
    ],
  ],
  ['ff', []],
  [`aaaw${'f'.repeat(150)}aa`, [[3, 155]]],
])('the gaps in "%s" are %j', async (messages, gaps) => {
  const found = await (await store(messages)).getPendingMessageGaps(accountId)
  expect(found.map(({ start, end }) => [start?.localId ?? null, end?.localId ?? null])).toEqual(gaps)
  for (const { start, end } of found) {
    // Only the distance between row numbers matters. It equals the distance of the local ids
    // because these rows have no holes.
    if (start && end) expect(end.rowSeq - start.rowSeq).toBe(end.localId - start.localId)
    if (end) expect(end.messageId).toBe(messageId(end.localId))
  }
})

it.each<[start: number | null, end: number | null, ids: number[]]>([
  [null, null, [1, 3, 4]],
  [3, null, [3, 4]],
  [null, 3, [1, 3]],
])('the unacknowledged messages from %s to %s are %j', async (start, end, ids) => {
  expect(await (await store('waww')).getPendingLocalIdsInGap(conversation, start, end)).toEqual(ids)
})

it('of the messages that the server never got, only those that still wait are marked as failed', async () => {
  const messages = await store('waww')
  // Message 2 is acknowledged, so it is left out. The second call finds nothing, because 1 and 3
  // no longer wait, and the third names another receiver than that of message 4.
  expect(await messages.markReconciliationMissing(conversation, [1, 2, 3])).toEqual([1, 3])
  expect(await messages.markReconciliationMissing(conversation, [1, 2, 3])).toEqual([])
  expect(await messages.markReconciliationMissing({ ...conversation, peerId: accountId }, [4])).toEqual([])
})

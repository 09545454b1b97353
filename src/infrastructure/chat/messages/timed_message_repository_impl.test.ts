/*
 * Runs `TimedMessageRepositoryImpl` against an in-memory database whose clock stands still at
 * 1000, so expiry can be tested to the exact millisecond. A table of cases applies one change from
 * the peer to at most one stored message and checks whether it took effect, and that repeating it
 * does nothing. Two further tests cover a change that is dropped midway and the removal of expired
 * messages, with the receipts and traces that this leaves behind.
 */
import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import type { TimedChange } from '@/domain/chat/chats/timed_change'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentMessage,
  storeMessage,
  timedPayload,
} from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { TimedMessageRepositoryImpl } from './timed_message_repository_impl'

const now = 1000

/**
 * Each call opens a new database, so no case sees messages or traces that another one left.
 * `stored` reads the table directly, past the repository, to show what was really committed.
 */
function open() {
  const database = openMemoryAppDatabase()
  const guard = new DefaultGuard({ capture: () => {} })
  const timed = new TimedMessageRepositoryImpl(database, { now: () => now }, guard)
  const stored = async () =>
    (await database.all<{ id: string }>('SELECT message_id AS id FROM private_messages')).map(({ id }) => id)
  return { database, timed, stored }
}

const text = (letter: string) => JSON.stringify(timedPayload(letter))

/**
 * `columns` is spread last, so a case can override the lifetime of 30 seconds or the text. An
 * ordinary message comes from `receivedMessage` alone.
 */
const timedMessage = (n: number, columns: Partial<NewPrivateMessage> = {}) =>
  receivedMessage(n, { ttl_seconds: 30, value: text('a'), ...columns })

const deletion: TimedChange = { action: 'delete', messageId: messageId(1), actorUserId: peerId }
/**
 * `action` must follow the spread, or the edit would stay a deletion. The lifetime of its payload
 * has to match that of the stored message: the case with 31 seconds is refused. A stored revision
 * of 1 already counts as too new for this edit.
 */
const edit: TimedChange = { ...deletion, action: 'edit', messageRevision: 1, editedAt: 5, value: text('b') }

it.each<
  [
    name: string,
    message: NewPrivateMessage | null,
    change: TimedChange,
    isVerified: boolean,
    isApplied: boolean,
  ]
>([
  ['a deletion', timedMessage(1), deletion, false, true],
  ['a deletion before the message has arrived', null, deletion, false, false],
  ['a verified deletion before the message has arrived', null, deletion, true, true],
  ['a deletion by somebody else', timedMessage(1), { ...deletion, actorUserId: 'x' }, true, false],
  ['a deletion of an ordinary message', receivedMessage(1), deletion, true, false],
  ['a deletion after the expiry', timedMessage(1, { expires_at: now }), deletion, true, false],
  ['an edit', timedMessage(1), edit, false, true],
  ['an edit by the receiver', sentMessage(1, { ttl_seconds: 30, value: text('a') }), edit, false, false],
  ['an old edit', timedMessage(1, { revision: 1 }), edit, false, false],
  ['an edit with another lifetime', timedMessage(1, { ttl_seconds: 31 }), edit, false, false],
])('a change to a timed message: %s', async (_, message, change, isVerified, isApplied) => {
  const { database, timed } = open()
  if (message) await storeMessage(database, message)
  const options = { isVerified, isCurrent: () => true }
  expect(await timed.apply(conversation, change, options)).toBe(isApplied)
  // A repeated change must answer false, even the verified deletion that was accepted before its
  // message arrived, so something of it has to be remembered.
  expect(await timed.apply(conversation, change, options)).toBe(false)
})

it('a change that is not wanted any more is not stored', async () => {
  const { database, stored, timed } = open()
  await storeMessage(database, timedMessage(1))
  // `isCurrent` answers false from the start, so the work is rejected and the transaction must
  // leave the message where it was.
  const applying = timed.apply(conversation, deletion, { isVerified: true, isCurrent: () => false })
  await expect(applying).rejects.toThrow(ObsoleteWorkException)
  expect(await stored()).toEqual([messageId(1)])
})

it('expired messages are removed, but their senders are still told that they were seen', async () => {
  const { database, stored, timed } = open()
  // An expiry equal to the clock is already over: 1000 goes, while message 4 with 1001 stays.
  // Message 5 has not been seen and is given no expiry, so it stays too.
  const over = { seen_at: 1, expires_at: now }
  await storeMessage(database, timedMessage(1, over))
  await storeMessage(database, timedMessage(2, { ...over, seen_synced_at: 2 }))
  await storeMessage(database, sentMessage(3, { ...over, ttl_seconds: 30 }))
  await storeMessage(database, timedMessage(4, { seen_at: 1, expires_at: now + 1 }))
  await storeMessage(database, timedMessage(5))
  expect(await timed.removeExpired(accountId)).toEqual(
    new Map([[peerId, [1, 2, 3].map((n) => messageId(n))]]),
  )
  expect(await stored()).toEqual([messageId(4), messageId(5)])
  // Message 1 alone still owes its sender a receipt: message 2 has `seen_synced_at` set, and
  // message 3 is the user's own.
  expect(await database.all('SELECT message_id AS id,range_start AS kind FROM chat_delivery_outbox')).toEqual(
    [{ id: messageId(1), kind: 'timed.seen' }],
  )
  // A verified deletion of a message that never arrived answers true in the table above. Here it
  // answers false, so an expired message is still known after its row has gone.
  expect(await timed.apply(conversation, deletion, { isVerified: true, isCurrent: () => true })).toBe(false)
})

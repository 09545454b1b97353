/*
 * Checks which stored messages count as unread, and how that number reaches the chat row. Each
 * test fills a fresh in-memory database and asks `LocalUnreadProjection` at the fixed time `now`.
 * The count is computed from the message rows on every call, while the chat changes only through
 * `refresh`, which `excludeThrough` calls after it has moved the boundary.
 */
import { expect, it } from 'vitest'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentAt,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { LocalUnreadProjection } from './local_unread_projection'

const now = sentAt(1000)

// Apart from the last two rows, the messages lie at position 5, past both the clearing at 3 and
// the boundary at 4, so only their own columns can exclude them. An expiry equal to `now` already
// counts as expired.
it.each<[name: string, message: NewPrivateMessage, count: number]>([
  ['a message', receivedMessage(5), 1],
  ['an own message', sentMessage(5), 0],
  ['a seen one', receivedMessage(5, { seen_at: 1 }), 0],
  ['a timed one', receivedMessage(5, { ttl_seconds: 5 }), 0],
  ['an expired one', receivedMessage(5, { expires_at: now }), 0],
  ['one of an unknown type', receivedMessage(5, { type: 3 }), 0],
  ['one without an id', receivedMessage(5, { message_id: null }), 0],
  ['one from before the conversation was cleared', receivedMessage(2), 0],
  ['one up to the boundary', receivedMessage(4), 0],
])('%s adds %s to the unread count', async (_, message, count) => {
  const database = openMemoryAppDatabase()
  const unread = new LocalUnreadProjection(database)
  const records = new AccountRecords(database)
  await records.putText(accountId, chatLastClearedAtSettingKey(peerId), String(sentAt(3)))
  await unread.excludeThrough(conversation, messageId(4), now)
  await storeMessage(database, message)
  expect(await unread.count(conversation, now)).toBe(count)
  // Message 5 was sent before `sentAt(6)`, so this optional limit leaves out even the one that
  // counted above.
  expect(await unread.count(conversation, now, sentAt(6))).toBe(0)
})

it('messages from the history do not count, and the count ends at 100', async () => {
  const database = openMemoryAppDatabase()
  const unread = new LocalUnreadProjection(database)
  const { id } = await storeMessage(database, receivedMessage(0))
  await database.run('INSERT INTO ordinary_history_unread_exclusion(local_id) VALUES(?)', [id])
  expect(await unread.count(conversation, now)).toBe(0)
  await database.transaction(async () => {
    for (let n = 1; n <= 101; n++) await storeMessage(database, receivedMessage(n))
  })
  expect(await unread.count(conversation, now)).toBe(100)
  // Message 0 is older but excluded as history, so the first unread one is message 1, stored right
  // after it.
  expect(await unread.first(conversation, now)).toEqual({ localId: id + 1, messageId: messageId(1) })
  await database.run('DELETE FROM private_messages')
  // Only the messages were deleted, so the database itself has to remove the exclusion that
  // belongs to them.
  expect(await database.all('SELECT * FROM ordinary_history_unread_exclusion')).toEqual([])
})

it('updates the count of the chat, and ignores a boundary that is older than the present one', async () => {
  const database = openMemoryAppDatabase()
  const unread = new LocalUnreadProjection(database)
  for (let n = 1; n <= 5; n++) await storeMessage(database, receivedMessage(n))
  await storeChat(database)
  const chat = () =>
    database.first('SELECT unread_message_count AS count,projection_version AS version FROM chats')
  await unread.refresh(conversation, now)
  // The second call finds the count unchanged and must not raise the version again.
  await unread.refresh(conversation, now)
  expect(await chat()).toEqual({ count: 5, version: 1 })
  // Moving the boundary to 3 leaves messages 4 and 5. The step back to 1 returns early, so neither
  // the count nor the version changes.
  for (const n of [3, 1]) await unread.excludeThrough(conversation, messageId(n), now)
  expect([await unread.boundary(conversation), await chat()]).toEqual([
    messageId(3),
    { count: 2, version: 2 },
  ])
})

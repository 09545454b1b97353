/*
 * Stores rows in an in-memory database and checks which of them the page reader returns, and in
 * what order. The time is passed in, so expiry can be checked to the millisecond. Each test opens
 * its own database, in which local ids count up from 1 in the order of storing; the expected ids
 * rely on that.
 */
import { describe, expect, it } from 'vitest'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentAt,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { MessagePageDao } from './message_page_dao'

const now = sentAt(100)

function open() {
  const database = openMemoryAppDatabase()
  return { database, pages: new MessagePageDao(database) }
}

describe('the pages of a conversation', () => {
  it('are in the order of the server, with drafts placed by their time', async () => {
    const { database, pages } = open()
    // Every third message comes from the peer and the others from the user, so the right order
    // appears only if both directions are merged.
    for (let n = 1; n <= 70; n++) await storeMessage(database, n % 3 ? sentMessage(n) : receivedMessage(n))
    // A draft has no id from the server, so its key is made from its time, just after message 40.
    // The two drafts share this key and get the local ids 71 and 72, so the id decides between
    // them.
    const draft = { message_id: null, server_order_key: MessagePosition.provisional(sentAt(40) + 1) }
    await storeMessage(database, sentMessage(40, draft))
    await storeMessage(database, sentMessage(40, draft))
    await storeMessage(database, sentMessage(99, { receiver_id: 'c'.repeat(36) }))

    const found: number[] = []
    const lengths: number[] = []
    // Each page continues after the last id found, until a page is empty. The first ends with id
    // 41, and the second goes on with 72 and 71: the position decides, not the size of the id.
    for (
      let beforeLocalId: number | null = null;
      lengths.at(-1) !== 0;
      beforeLocalId = found.at(-1) ?? null
    ) {
      const page = await pages.getMessages(conversation, now, { beforeLocalId })
      lengths.push(page.length)
      found.push(...page.map(({ id }) => id))
    }
    const down = (from: number, to: number) => Array.from({ length: from - to + 1 }, (_, i) => from - i)
    expect(lengths).toEqual([30, 30, 12, 0])
    expect(found).toEqual([...down(70, 41), 72, 71, ...down(40, 1)])

    // A cursor from another conversation has to fail, since its position means nothing in this
    // one.
    const other = { accountId, peerId: 'd'.repeat(36) }
    await expect(pages.getMessages(other, now, { beforeLocalId: 1 })).rejects.toThrow('Wrong message cursor')
  })

  it('leave out messages that have expired, or were deleted or cleared', async () => {
    const { database, pages } = open()
    const shown = async () => (await pages.getMessages(conversation, now)).map(({ sent_at }) => sent_at)
    for (const n of [1, 2, 3, 4]) await storeMessage(database, receivedMessage(n))
    // A message is shown only while `expires_at` is greater than `now`, so this one is already
    // gone and the next has one millisecond left.
    await storeMessage(database, receivedMessage(5, { ttl_seconds: 1, expires_at: now }))
    await storeMessage(database, receivedMessage(6, { ttl_seconds: 1, expires_at: now + 1 }))
    await new MessageRemovalDao(database).deleteMessage(conversation, messageId(3))
    // The copy arrives after the deletion, so it stays hidden only if the deletion is remembered
    // apart from the row.
    await storeMessage(database, receivedMessage(3))
    expect(await shown()).toEqual([6, 4, 2, 1].map(sentAt))
    await clearThrough(database, 2)
    expect(await shown()).toEqual([6, 4].map(sentAt))
    // This limit goes by the time of sending and includes it, so message 6 itself remains.
    expect(await pages.getMessages(conversation, now, { clearedAfterMillis: sentAt(6) })).toHaveLength(1)
    expect(await pages.getLatestMessageForChat(conversation, now)).toMatchObject({ id: 6 })
    // One millisecond later message 6 has expired too. 5 had expired before, so 4 is the latest.
    expect(await pages.getLatestMessageForChat(conversation, now + 1)).toMatchObject({ id: 4 })
  })
})

it('the pages of media are in the order of sending, for one conversation or for all', async () => {
  const { database, pages } = open()
  const [image, other] = [{ type: 2 }, { type: 2, sender_id: 'c'.repeat(36) }]
  for (let n = 1; n <= 30; n++)
    await storeMessage(database, n % 2 ? sentMessage(n, image) : receivedMessage(n, image))
  // Neither of the next two belongs in the peer's pages: 31 is no picture, and 32 is from somebody
  // else. Without a peer in the query, 32 comes first.
  await storeMessage(database, receivedMessage(31))
  await storeMessage(database, receivedMessage(32, other))
  const query = { accountId, peerId, type: 'image' } as const
  const first = await pages.getMediaMessages(query, now)
  const last = first.at(-1)
  expect(first.map(({ id }) => id)).toEqual(Array.from({ length: 24 }, (_, i) => 30 - i))
  // The cursor needs the id besides the time, because the id decides between messages sent at the
  // same time.
  const before = last && { id: last.id, sentAt: last.sent_at }
  expect((await pages.getMediaMessages({ ...query, before }, now)).map(({ id }) => id)).toEqual([
    6, 5, 4, 3, 2, 1,
  ])
  expect((await pages.getMediaMessages({ accountId, type: 'image' }, now)).map(({ id }) => id)[0]).toBe(32)
})

it('only messages of the conversation that can still be shown are quoted', async () => {
  const { database, pages } = open()
  for (const n of [1, 2, 3]) await storeMessage(database, receivedMessage(n))
  await storeMessage(database, receivedMessage(4, { sender_id: 'c'.repeat(36) }))
  await storeMessage(database, sentMessage(5, { ttl_seconds: 1, expires_at: now }))
  await clearThrough(database, 1)
  await new UserSettingDao(database).upsert({
    user_account_id: accountId,
    setting_key: chatLastClearedAtSettingKey(peerId),
    value: String(sentAt(3)),
  })
  const ids = new Set([1, 2, 3, 4, 5, 6].map(messageId))
  // Only 3 is left: 1 was cleared, 2 was sent before the time in the setting, 4 is from another
  // sender, 5 has expired and 6 was never stored. The time in the setting is included, so 3 itself
  // passes.
  expect((await pages.getReplyTargets(conversation, ids, now)).map(({ id }) => id)).toEqual([3])
  await new MessageRemovalDao(database).deleteMessage(conversation, messageId(6))
  // Message 6 counts as gone although it has no row. 2 and 4 cannot be quoted, but they were
  // neither deleted nor cleared and have not expired, so they are not reported.
  expect(await pages.getGone(conversation, ids, now)).toEqual(new Set([1, 5, 6].map(messageId)))
})

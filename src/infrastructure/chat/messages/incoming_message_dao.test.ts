/*
 * Checks how `IncomingMessageDao` stores copies of messages from the server: once per message,
 * never again after a deletion, and with the right unread count and expiry. Each test opens its
 * own database in memory and passes sample rows to `persistIncoming`, either as live deliveries or
 * as part of the history. The results are read from the return value, the tables and the
 * `collisions` counter.
 */
import { describe, expect, it } from 'vitest'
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
} from '@/infrastructure/database/test/sample_messages'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { IncomingMessageDao } from './incoming_message_dao'

const now = sentAt(100)
const live = { now, fromHistory: false }
const history = { now, fromHistory: true }

function open() {
  const database = openMemoryAppDatabase()
  const unread = () => new LocalUnreadProjection(database).count(conversation, now)
  return { database, unread, incoming: new IncomingMessageDao(database) }
}

describe('a message from the server', () => {
  it('is stored once, and counts as unread only after it was delivered', async () => {
    const { database, incoming, unread } = open()
    const message = receivedMessage(1)
    expect(await incoming.persistIncoming(message, history)).toMatchObject({
      inserted: true,
      message: { id: 1 },
    })
    // A new message from the history gets an entry that excludes it from the unread count, and
    // nothing is queued to acknowledge it.
    expect(await unread()).toBe(0)
    expect(await new OrdinaryDeliveryDao(database).pending(accountId)).toEqual([])
    // The live copy finds the row already stored, so it is merged. It also removes the exclusion,
    // which raises the count from 0 to 1.
    const edited = { ...message, revision: 1, value: '{"content":"new"}' }
    expect(await incoming.persistIncoming(edited, live)).toMatchObject({ inserted: false, message: edited })
    expect(await unread()).toBe(1)
    expect(await new OrdinaryDeliveryDao(database).pending(accountId)).toHaveLength(1)
    // A history copy of a stored message must not exclude it again, or the badge would lose a
    // delivered message.
    await incoming.persistIncoming(message, history)
    expect(await unread()).toBe(1)
  })

  it('does not come back once it was deleted or cleared here', async () => {
    const { database, incoming } = open()
    await incoming.persistIncoming(receivedMessage(2), live)
    await new MessageRemovalDao(database).deleteMessage(conversation, messageId(2))
    await clearThrough(database, 1)
    // Message 2 was stored and then deleted, while message 1 was cleared before it ever arrived.
    // Both are refused before anything is inserted.
    for (const n of [1, 2]) expect(await incoming.persistIncoming(receivedMessage(n), live)).toBeNull()
    expect(await database.all('SELECT * FROM private_messages')).toEqual([])
  })

  it('cannot replace a message of another conversation', async () => {
    const { database, incoming } = open()
    await incoming.persistIncoming(receivedMessage(1), live)
    // The sender id has 36 characters, so this copy passes the length check and is refused only
    // when its sender differs from that of the stored row.
    const other = receivedMessage(1, { sender_id: 'c'.repeat(36), value: '{}' })
    // The elements are evaluated from left to right, so the counter is read after the message was
    // refused.
    expect([await incoming.persistIncoming(other, live), incoming.collisions]).toEqual([null, 1])
    expect(await database.all('SELECT sender_id FROM private_messages')).toEqual([{ sender_id: peerId }])
  })

  it('is left out if one of its ids has an impossible length, but other messages are stored', async () => {
    const { database, incoming } = open()
    // Both messages share one transaction. The bad one has to return null instead of throwing,
    // since an error would undo the good one too.
    await database.transaction(async () => {
      expect(await incoming.persistIncoming(receivedMessage(1, { sender_id: 'c' }), live)).toBeNull()
      await incoming.persistIncoming(receivedMessage(2), live)
    })
    expect(incoming.collisions).toBe(1)
    expect(await database.all('SELECT id FROM private_messages')).toHaveLength(1)
  })

  it.each([
    ['seen in time', { seen_at: now - 1_000 }, { seen_at: now - 1_000, status: 4, expires_at: now + 29_000 }],
    // No extra time for a late receipt is added, because the user has not seen the message on this device.
    ['seen long ago', { seen_at: now - 60_000 }, { status: 4, expires_at: now - 30_000 }],
    ['seen at an impossible time', { seen_at: 1e300 }, { seen_at: null, status: 2, expires_at: null }],
  ])('expires at the right time if it is an own timed one, %s', async (_, receipt, expected) => {
    // The status and expiry given here must not survive: the row is first inserted as unseen, and
    // the receipt then sets them. Seen 1 second ago with a lifetime of 30 seconds, it expires in
    // 29 seconds. The message was sent 1 millisecond before the earliest receipt, so no receipt
    // precedes it.
    const timed = sentMessage(1, {
      ttl_seconds: 30,
      status: 4,
      expires_at: 7,
      sent_at: now - 60_001,
      ...receipt,
    })
    expect((await open().incoming.persistIncoming(timed, history))?.message).toMatchObject(expected)
  })
})

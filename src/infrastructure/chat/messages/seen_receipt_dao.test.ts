import { describe, expect, it } from 'vitest'
import { latestTime } from '@/domain/chat/messages/timed_message_expiration'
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
import { SeenReceiptDao } from './seen_receipt_dao'

const now = sentAt(100)
const timed = { ttl_seconds: 30 }

function open() {
  const database = openMemoryAppDatabase()
  return { database, receipts: new SeenReceiptDao(database) }
}

describe('a timed message', () => {
  it('expires some time after the user has seen it, and its receipt waits for the server', async () => {
    const { database, receipts } = open()
    await storeMessage(database, receivedMessage(1, timed))
    await storeMessage(database, receivedMessage(2, { ttl_seconds: Number.MAX_SAFE_INTEGER }))
    const see = (n: number) => receipts.markSingleMessageSeen(conversation, messageId(n), now)
    expect(await see(1)).toMatchObject({ seen_at: now, status: 4, expires_at: now + 30_000 })
    expect(await see(1)).toBeNull()
    expect(await see(2)).toMatchObject({ expires_at: latestTime })
    await database.run(
      "INSERT INTO chat_delivery_outbox(account_id,peer_id,message_id,range_start) VALUES(?,?,?,'timed.seen')",
      [accountId, peerId, messageId(3)],
    )
    const pending = [1, 2, 3].map((n) => ({ id: messageId(n), peer: peerId }))
    expect(await receipts.pendingTimedSeen(accountId)).toEqual(pending)
    await receipts.markSeenSynced(accountId, [messageId(1), messageId(3)], now)
    expect(await receipts.pendingTimedSeen(accountId)).toEqual([pending[1]])
  })

  it('of the user expires after the receipt of the peer, which counts once', async () => {
    const { database, receipts } = open()
    const see = async (n: number, peer = peerId) => {
      const receipt = { accountId, peerId: peer, messageId: messageId(n), seenAt: now - 1_000 }
      const result = await receipts.applyOutgoingTimedSeen({ ...receipt, liveReceiptArrivalMillis: now }, now)
      return result.outcome === 'applied' ? result.message.expires_at : result.outcome
    }
    expect(await see(2)).toBe('missing')
    await storeMessage(database, sentMessage(1, timed))
    await storeMessage(database, sentMessage(2, timed))
    await storeMessage(database, sentMessage(3))
    await clearThrough(database, 1)
    expect(await see(1)).toBe('unchanged')
    expect(await see(2, 'c'.repeat(36))).toBe('unchanged')
    expect(await see(2)).toBe(now + 30_000)
    expect(await see(2)).toBe('unchanged')
    expect(await see(3)).toBe('unchanged')
  })
})

describe('a range of messages that are not timed', () => {
  const seenRange = (from: number, to: number) => ({
    forUserId: accountId,
    senderUserId: peerId,
    receiverUserId: accountId,
    fromMessageId: messageId(from),
    toMessageId: messageId(to),
  })

  it('is marked as seen, and its receipt waits for the server', async () => {
    const { database, receipts } = open()
    const others = [{}, timed, { status: 5 }, { seen_at: 7, status: 4 }, { type: 9 }, {}, {}]
    for (const [i, columns] of others.entries()) await storeMessage(database, receivedMessage(i + 1, columns))
    const range = seenRange(1, 6)
    expect(await receipts.applyOrdinarySeenRange(range, now, { queue: true })).toBe(2)
    expect(await receipts.applyOrdinarySeenRange(range, now + 1, { queue: true })).toBe(0)
    const seen = await database.all('SELECT id FROM private_messages WHERE seen_at=? AND status=4', [now])
    expect(seen).toEqual([{ id: 1 }, { id: 6 }])

    const pending = { from: messageId(1), to: messageId(6), peer: peerId }
    expect(await receipts.pendingOrdinarySeen(accountId)).toEqual([pending])
    await receipts.acknowledgeOrdinarySeen(conversation, pending.from, pending.to)
    expect(await receipts.pendingOrdinarySeen(accountId)).toEqual([])
    await receipts.applyOrdinarySeenRange(range, now, { queue: true })
    expect(await receipts.pendingOrdinarySeen(accountId)).toEqual([])
    await receipts.applyOrdinarySeenRange(range, now, { queue: true, offlineJump: true })
    expect(await receipts.pendingOrdinarySeen(accountId)).toEqual([pending])
  })

  it('that the peer has seen does not include drafts', async () => {
    const { database, receipts } = open()
    await storeMessage(database, sentMessage(1))
    await storeMessage(database, sentMessage(2, { message_id: null, status: 1 }))
    const range = { ...seenRange(1, 3), senderUserId: accountId, receiverUserId: peerId }
    expect(await receipts.applyOrdinarySeenRange(range, now)).toBe(1)
    expect(await receipts.pendingOrdinarySeen(accountId)).toEqual([])
  })

  it.each([
    [{ ...seenRange(2, 1) }, false],
    [{ ...seenRange(1, 2), senderUserId: accountId }, false],
    [{ ...seenRange(1, 2), forUserId: 'c'.repeat(36) }, false],
    [{ ...seenRange(1, 2), forUserId: peerId }, true],
  ])('is refused if it makes no sense: %j', async (range, queue) => {
    const { receipts } = open()
    expect(() => receipts.applyOrdinarySeenRange(range, now, { queue })).toThrow(
      'Invalid ordinary Seen range',
    )
  })
})

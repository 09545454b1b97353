import { expect, it } from 'vitest'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { type Random, randomFrom } from '@/infrastructure/database/test/random_from'
import {
  accountId,
  messageId,
  receivedMessage,
  sentAt,
  storeChat,
} from '@/infrastructure/database/test/sample_messages'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { IncomingMessageDao } from '../messages/incoming_message_dao'
import { ChatChangeDao } from './chat_change_dao'

const now = sentAt(1000)
const messages = [1, 2, 3, 4]

/**
 * Returns random changes to messages, which the test applies in any order and partly twice, and the texts that must
 * result.
 */
function livesOf(database: AppDatabase, peerId: string, random: Random) {
  const conversation = { accountId, peerId }
  const incoming = new IncomingMessageDao(database)
  const changes = new ChatChangeDao(database)
  const deliveries = new OrdinaryDeliveryDao(database)
  // The id of a message must not occur in another conversation of the account.
  const idOf = (n: number) => messageId(n).slice(0, -12) + peerId.slice(-12)
  const copy = (n: number, revision: number, fromHistory: boolean) => () => {
    const id = { message_id: idOf(n), server_order_key: MessagePosition.key(idOf(n)) }
    const text = { revision, value: `{"content":"${revision}"}` }
    return incoming.persistIncoming(receivedMessage(n, { sender_id: peerId, ...id, ...text }), {
      now,
      fromHistory,
    })
  }
  const steps: (() => Promise<unknown>)[] = []
  const left: Record<number, string> = {}
  const cleared = random(3) === 0 ? random(4) + 1 : 0
  if (cleared) {
    const clear = { action: 'clear', eventId: idOf(50), peerUserId: peerId, boundary: idOf(cleared) } as const
    steps.push(() => changes.applyConversationChanges(accountId, [clear], now))
  }
  for (const n of messages) {
    const message = { eventId: null, messageId: idOf(n) }
    const revision = random(3)
    steps.push(copy(n, 0, false), copy(n, revision, true))
    steps.push(() => deliveries.applyFrontier(conversation, idOf(random(n) + 1)))
    for (let r = 1; r <= revision; r++) {
      const edit = { action: 'edit', messageRevision: r, value: `{"content":"${r}"}`, editedAt: r } as const
      steps.push(() => changes.applyMessageChanges(conversation, [{ ...message, ...edit }], now))
    }
    const isDeleted = random(3) === 0
    if (isDeleted) {
      const deletion = { ...message, action: 'delete' } as const
      steps.push(() => changes.applyMessageChanges(conversation, [deletion], now))
    }
    if (!isDeleted && n > cleared) left[n] = `{"content":"${revision}"}`
  }
  return { conversation, steps, left }
}

it('changes to messages have the same result in any order, even if some of them come repeatedly', async () => {
  const database = openMemoryAppDatabase()
  for (let seed = 0; seed < 150; seed++) {
    const random = randomFrom(seed)
    const peerId = String(seed).padStart(36, '0')
    const { conversation, left, steps } = livesOf(database, peerId, random)
    await storeChat(database, { peer_id: peerId })
    const repeated = [...steps, ...steps.filter(() => random(4) === 0)]
    const inAnyOrder = repeated
      .map((step) => ({ step, place: random(1000) }))
      .sort((a, b) => a.place - b.place)
    let frontier: string | null = null
    for (const { step } of inAnyOrder) {
      await step()
      const moved = await new OrdinaryDeliveryDao(database).knownFrontier(conversation)
      expect(MessagePosition.later(moved, frontier), `frontier, seed ${seed}`).toBe(moved)
      frontier = moved
    }
    const stored = await database.all<{ sent_at: number; value: string }>(
      'SELECT sent_at,value FROM private_messages WHERE sender_id=? ORDER BY sent_at',
      [peerId],
    )
    const found = Object.fromEntries(
      stored.map(({ sent_at, value }) => [(sent_at - sentAt(0)) / 1000, value]),
    )
    expect([stored.length, found], `seed ${seed}`).toEqual([Object.keys(left).length, left])
    expect(await new LocalUnreadProjection(database).count(conversation, now)).toBe(stored.length)
  }
})

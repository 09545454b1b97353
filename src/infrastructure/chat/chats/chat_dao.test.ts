import { expect, it, vi } from 'vitest'
import { type Chat, chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { AppDatabase, appSchema } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { PlanningConnection } from '@/infrastructure/database/test/planning_connection'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  peerId,
  sentAt,
  storeChat,
} from '@/infrastructure/database/test/sample_messages'
import { Transactions } from '@/platform/database/transactions'
import { ChatDao } from './chat_dao'
import { toChatRow } from './chat_mapper'

const peer = (n: number) => String(n).padStart(36, '0')

it('pages return all chats in their order, even if many of them differ only by the peer', async () => {
  const database = openMemoryAppDatabase()
  const chats = new ChatDao(database)
  const inOrder: Chat[] = []
  // Each of the four sort keys decides the order of some chats.
  for (const hasPendingDelivery of [true, false]) {
    for (const time of [3, 2]) {
      for (const headMessageId of [messageId(5), messageId(4), null]) {
        for (let n = 0; n < 7; n++) {
          const keys = { hasPendingDelivery, lastMessageTime: sentAt(time), headMessageId }
          inOrder.push({ ...emptyChat(accountId, peer(inOrder.length)), ...keys })
        }
      }
    }
  }
  for (const chat of inOrder.toReversed()) await database.insert('chats', toChatRow(chat))

  const read: Chat[] = []
  for (;;) {
    const page = await chats.getPageForUser(accountId, read.at(-1))
    if (page.length === 0) break
    read.push(...page)
  }
  expect(read).toMatchObject(inOrder)
  expect(await chats.getPageForUser(peerId)).toEqual([])
})

it('leaves no chat out if the last one of a page is delivered before the next page is read', async () => {
  const database = openMemoryAppDatabase()
  const chats = new ChatDao(database)
  for (let n = 0; n < 32; n++) {
    const chat = { ...emptyChat(accountId, peer(n)), hasPendingDelivery: n < 30 }
    // Those that wait come first, however old they are.
    await database.insert('chats', toChatRow({ ...chat, lastMessageTime: sentAt(n < 30 ? 1 : 2) }))
  }
  const last = (await chats.getPageForUser(accountId)).at(-1)
  await database.run('UPDATE chats SET has_pending_delivery=0 WHERE peer_id=?', [String(last?.peerId)])
  const next = await chats.getPageForUser(accountId, last)
  expect(next.map(({ peerId }) => peerId)).toEqual([peer(30), peer(31), peer(29)])
})

it('no page reads or sorts more chats than it shows', async () => {
  const connection = new PlanningConnection(appSchema)
  const database = new AppDatabase(new Transactions(connection))
  const chats = new ChatDao(database)
  await chats.getPageForUser(accountId)
  await chats.getPageForUser(accountId, { peerId, lastMessageTime: 5, hasPendingDelivery: false })
  await chats.getByPeerIds(accountId, [peerId])
  await chats.getInRows(accountId, new Set([1, 2]))
  const steps = [...connection.steps]
  expect(steps).toContainEqual(expect.stringContaining('chats USING INTEGER PRIMARY KEY (rowid=?)'))
  expect(steps).toContainEqual(
    expect.stringContaining('(user_account_id=? AND (has_pending_delivery,last_message_time_millis)<(?,?))'),
  )
  expect(steps.filter((step) => /SCAN chats|FOR .*ORDER BY/.test(step))).toEqual([])
})

it('an empty chat says that it was cleared, if it was cleared up to its newest message', async () => {
  const database = openMemoryAppDatabase()
  const preview = async () => (await new ChatDao(database).getByUserAndPeer(conversation))?.lastMessage
  await storeChat(database, toChatRow({ ...emptyChat(accountId, peerId), headMessageId: messageId(2) }))
  expect(await preview()).toBe('')
  await clearThrough(database, 2)
  expect(await preview()).toBe(chatPreviewMarkers.historyCleared)
  await database.run('UPDATE chats SET head_order_key=?', [
    toChatRow({ ...emptyChat(accountId, peerId), headMessageId: messageId(3) }).head_order_key,
  ])
  expect(await preview()).toBe('')
})

it('a damaged chat is reported, and listed without a preview among the others', async () => {
  const database = openMemoryAppDatabase()
  const onDamage = vi.fn()
  for (const n of [1, 2, 3]) await storeChat(database, { peer_id: peer(n), last_message: 'preview' })
  await database.run('UPDATE chats SET last_message_status=9 WHERE peer_id=?', [peer(1)])
  await database.run('UPDATE chats SET last_message_time_millis=9223372036854775807 WHERE peer_id=?', [
    peer(2),
  ])
  const page = await new ChatDao(database, onDamage).getPageForUser(accountId)
  expect(page.map(({ lastMessage }) => lastMessage).sort()).toEqual(['', '', 'preview'])
  expect(onDamage).toHaveBeenCalledTimes(2)
})

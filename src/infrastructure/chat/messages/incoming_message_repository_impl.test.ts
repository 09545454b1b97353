/*
 * Passes a delivery page through the repository into an in-memory database and reads the tables
 * back to see what the transaction left behind. `persist` joins the repository with a real reader
 * and guard, while `found` gathers the stored messages, the pending position and the cursor. The
 * first test expects all three to be written together with the chat; the second expects none of
 * them when the page is refused.
 */
import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { accountId, conversation, peerId, queueCommand } from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { ChatDao } from '../chats/chat_dao'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { IncomingMessageRepositoryImpl } from './incoming_message_repository_impl'
import { PrivateMessageReader } from './private_message_reader'

const message = createPrivateMessage({
  userAccountId: accountId,
  messageId: messageId(1),
  senderId: peerId,
  receiverId: accountId,
  type: 'text',
  payload: plainPayload('hello'),
  sentAt: sentAt(1),
  status: 'sentSuccess',
})

/**
 * The page reaches through message 2 although only message 1 is passed with it. So the tests can
 * tell the position of the page, which must be 2, from the last stored message, which is 1.
 */
const page = {
  ...conversation,
  continuation: 'next',
  firstMessageId: messageId(1),
  throughMessageId: messageId(2),
  frontier: null,
}

async function persist(database: AppDatabase, isCurrent: () => boolean) {
  const guard = new DefaultGuard({ capture: () => {} })
  const reader = new PrivateMessageReader(guard)
  const incoming = new IncomingMessageRepositoryImpl(database, reader, { now: () => 0 }, guard)
  return incoming.persistDeliveryPage(page, [message], isCurrent)
}

const found = async (database: AppDatabase) => {
  const deliveries = new OrdinaryDeliveryDao(database)
  const messages = await database.all('SELECT 1 FROM private_messages')
  return [messages.length, await deliveries.pending(accountId), await deliveries.continuation(conversation)]
}

it('stores a page of delivered messages together with its position and the cursor of the next page', async () => {
  const database = openMemoryAppDatabase()
  expect(await persist(database, () => true)).toMatchObject([{ inserted: true, message: { id: 1 } }])
  expect(await new ChatDao(database).getByUserAndPeer(conversation)).toMatchObject({
    lastMessageId: messageId(1),
    unreadMessageCount: 1,
  })
  expect(await found(database)).toEqual([1, [{ peerId, messageId: messageId(2) }], 'next'])
})

// The two cases reach the same exception by different ways. In the first, `isCurrent` returns
// false and `whileCurrent` ends the work. In the second the page is still wanted, but
// `storeDelivery` returns null because of the queued clear command, and the repository turns that
// into the exception.
it.each<[name: string, isCleared: boolean, isCurrent: boolean]>([
  ['it is not wanted any more', false, false],
  ['the server does not know yet that the conversation was cleared', true, true],
])('a page is not stored if %s', async (_, isCleared, isCurrent) => {
  const database = openMemoryAppDatabase()
  if (isCleared) await queueCommand(database, { action: 'clear' })
  await expect(persist(database, () => isCurrent)).rejects.toThrow(ObsoleteWorkException)
  expect(await found(database)).toEqual([0, [], null])
})

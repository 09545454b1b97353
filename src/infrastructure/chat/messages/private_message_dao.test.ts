import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  conversation,
  receivedMessage,
  sentAt,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { PrivateMessageDao } from './private_message_dao'

it('deletes the older part of one conversation, a thousand messages at a time', async () => {
  const database = openMemoryAppDatabase()
  const messages = new PrivateMessageDao(database)
  await database.transaction(async () => {
    for (let n = 1; n <= 1004; n++) await storeMessage(database, n % 2 ? receivedMessage(n) : sentMessage(n))
    await storeMessage(database, receivedMessage(0, { sender_id: 'c'.repeat(36) }))
  })
  const deleteOlder = () => messages.deleteMessagesBeforeForChat(conversation, sentAt(1003))
  expect([await deleteOlder(), await deleteOlder(), await deleteOlder()]).toEqual([1000, 2, 0])
  expect(await database.all('SELECT id FROM private_messages ORDER BY id')).toEqual([
    { id: 1003 },
    { id: 1004 },
    { id: 1005 },
  ])
})

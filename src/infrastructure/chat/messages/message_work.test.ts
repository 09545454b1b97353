/*
 * Performs the message works on an in-memory database and checks that the chat follows the
 * messages. The first test takes one conversation through receiving, drafting, seeing and
 * confirming, where each step builds on the rows of the one before. The second confirms a draft
 * whose copy was already deleted.
 */
import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentAt,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { ChatDao } from '../chats/chat_dao'
import { addDraft, applySeenRange, confirmSend, storeReceived } from './message_work'

const now = sentAt(100)

it('each change to the messages also updates the chat', async () => {
  const database = openMemoryAppDatabase()
  const chat = async () => {
    const found = await new ChatDao(database).getByUserAndPeer(conversation)
    return [found?.typeLocalId, found?.unreadMessageCount]
  }
  await database.perform(storeReceived, { input: [1, 2, 3].map((n) => receivedMessage(n)), now })
  expect(await chat()).toEqual([3, 3])
  await database.perform(addDraft, { input: { draft: sentMessage(4, { message_id: null, status: 0 }) }, now })
  expect(await chat()).toEqual([4, 3])
  const sides = { forUserId: accountId, senderUserId: peerId, receiverUserId: accountId }
  // The range covers two of the three unseen messages, so one stays unread. The draft remains the
  // newest message.
  const range = { ...sides, fromMessageId: messageId(1), toMessageId: messageId(2) }
  await database.perform(applySeenRange, { input: { range, seenAt: now }, now })
  expect(await chat()).toEqual([4, 1])
  // By the server's clock the draft is the oldest message.
  const ack = { accountId, localId: 4, messageId: messageId(0), sentAt: sentAt(0) }
  await database.perform(confirmSend, { input: { ...ack, receiverId: null, clientKeyNamespace: null }, now })
  // Once confirmed, the draft takes the place of message 0, before the others, so the chat shows
  // local id 3 again.
  expect(await chat()).toEqual([3, 1])
})

it('a draft is removed when it is acknowledged, if a copy of it was deleted before', async () => {
  const database = openMemoryAppDatabase()
  await database.perform(addDraft, { input: { draft: sentMessage(1, { message_id: null, status: 1 }) }, now })
  await storeMessage(database, sentMessage(1))
  // The deletion goes by the server's id, which the draft does not have yet. So the draft survives
  // until `confirmSend` learns the id, finds it hidden and deletes the row.
  await new MessageRemovalDao(database).deleteMessage(conversation, messageId(1))
  const ack = { accountId, localId: 1, messageId: messageId(1), sentAt: sentAt(1) }
  const input = { ...ack, receiverId: null, clientKeyNamespace: null }
  expect(await database.perform(confirmSend, { input, now })).toMatchObject({ presentationEligible: false })
  expect(await database.first('SELECT id FROM private_messages')).toBeNull()
  // The chat itself remains, but has no message left to show.
  expect(await new ChatDao(database).getByUserAndPeer(conversation)).toMatchObject({ typeLocalId: null })
})

import { expect, it, vi } from 'vitest'
import { plainPayload, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { toPrivateMessage, toPrivateMessageRow } from './private_message_mapper'

const account = 'a'.repeat(36)
const peer = 'b'.repeat(36)

const message = createPrivateMessage({
  id: 1,
  userAccountId: account,
  messageId: '01234567-89ab-1def-8000-0000000000ff',
  workspaceId: 'w',
  senderId: peer,
  receiverId: account,
  type: 'video',
  payload: plainPayload('half a character: \ud83d', 30),
  sentAt: 5,
  status: 'seen',
  seenAt: 6,
  revision: 2,
  editedAt: 7,
  replyStub: { messageId: 'm', senderId: account, sendDateTime: 1, value: null, messageType: 'text' },
})

const store = async () => {
  const database = openMemoryAppDatabase()
  await database.query.insertInto('private_messages').values(toPrivateMessageRow(message)).execute()
  return database
}

it('a message comes back from its row as it was', async () => {
  const database = await store()
  const row = await database.query.selectFrom('private_messages').selectAll().executeTakeFirstOrThrow()
  expect(toPrivateMessage(row)).toEqual(message)
})

it.each([
  ['value', '\'{"content":\''],
  ['type', '3'],
  ['status', '9'],
  ['sent_at', '9007199254740993'],
  ['seen_at', '1e300'],
])('a damaged %s makes the message unreadable, and is reported', async (column, damage) => {
  const database = await store()
  await database.run(`UPDATE private_messages SET ${column}=${damage}`)
  const row = await database.query.selectFrom('private_messages').selectAll().executeTakeFirstOrThrow()
  const report = vi.fn()
  expect(toPrivateMessage(row, report)).toMatchObject({ id: 1, senderId: peer, payload: unreadablePayload })
  expect(report).toHaveBeenCalledOnce()
})

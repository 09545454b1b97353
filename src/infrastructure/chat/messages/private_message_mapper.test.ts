import { expect, it, vi } from 'vitest'
import { plainPayload, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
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
  await database.insert('private_messages', toPrivateMessageRow(message))
  const read = async () => {
    const row = await database.first<PrivateMessageRow>('SELECT * FROM private_messages')
    if (!row) throw new Error('The message is gone')
    return row
  }
  return { database, read }
}

it('a message is the same after it was stored and read again', async () => {
  const { read } = await store()
  expect(toPrivateMessage(await read())).toEqual(message)
})

it.each([
  ['value', '\'{"content":\''],
  ['type', '3'],
  ['status', '9'],
  ['sent_at', '9007199254740993'],
  ['seen_at', '1e300'],
])('a damaged %s makes the message unreadable, and is reported', async (column, damage) => {
  const { database, read } = await store()
  await database.run(`UPDATE private_messages SET ${column}=${damage}`)
  const report = vi.fn()
  expect(toPrivateMessage(await read(), report)).toMatchObject({
    id: 1,
    senderId: peer,
    payload: unreadablePayload,
  })
  expect(report).toHaveBeenCalledOnce()
})

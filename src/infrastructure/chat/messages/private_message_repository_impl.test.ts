import { expect, it, vi } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { plainPayload, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  sentAt,
} from '@/infrastructure/database/test/sample_messages'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { IncomingMessageRepositoryImpl } from './incoming_message_repository_impl'
import { PrivateMessageReader } from './private_message_reader'
import { PrivateMessageRepositoryImpl } from './private_message_repository_impl'

const received = (n: number, values: Partial<PrivateMessage> = {}) =>
  createPrivateMessage({
    userAccountId: accountId,
    messageId: messageId(n),
    senderId: peerId,
    receiverId: accountId,
    type: 'text',
    payload: plainPayload(`message ${n}`),
    sentAt: sentAt(n),
    status: 'sentSuccess',
    ...values,
  })

function open() {
  const database = openMemoryAppDatabase()
  const capture = vi.fn()
  const guard = new DefaultGuard({ capture })
  const needed = [database, new PrivateMessageReader(guard), { now: () => sentAt(100) }, guard] as const
  const messages = new PrivateMessageRepositoryImpl(...needed)
  const remove = (n: number) => new MessageRemovalDao(database).deleteMessage(conversation, messageId(n))
  return { database, capture, messages, incoming: new IncomingMessageRepositoryImpl(...needed), remove }
}

it('a damaged message is reported once, and shown as unreadable among the others', async () => {
  const { database, capture, messages, incoming } = open()
  const strange = received(2, { sentAt: Number.POSITIVE_INFINITY, payload: plainPayload('half \ud83d') })
  await incoming.persistIncoming(accountId, [received(1), strange, received(3), received(4)])
  await database.run("UPDATE private_messages SET value='{' WHERE id=3")
  for (const _ of [1, 2]) {
    const page = await messages.getMessages(conversation)
    expect(page.map(({ payload }) => payload)).toEqual([
      plainPayload('message 4'),
      unreadablePayload,
      unreadablePayload,
      plainPayload('message 1'),
    ])
  }
  expect(capture).toHaveBeenCalledTimes(2)
})

it('a deleted message does not come back, and a batch with a message for another account is refused', async () => {
  const { messages, incoming, remove } = open()
  await incoming.persistIncoming(accountId, [received(1)])
  await remove(1)
  const again = await incoming.persistIncoming(accountId, [received(1), received(2)])
  expect(again).toMatchObject([{ inserted: true, message: { messageId: messageId(2) } }])
  const batch = [received(3), received(4, { userAccountId: peerId })]
  await expect(incoming.persistIncoming(accountId, batch)).rejects.toThrow('Wrong message account')
  expect(await messages.getMessages(conversation)).toHaveLength(1)
})

it('tells which messages have changed, and returns those that can still be shown', async () => {
  const { messages, incoming, remove } = open()
  const changed: number[][] = []
  messages.changedIds.subscribe((ids) => changed.push([...ids]))
  const stored = await incoming.persistIncoming(accountId, [received(1), received(2)])
  await remove(1)
  expect(changed).toEqual([[1, 2], [1]])
  expect(await messages.getVisible(conversation, [1, 2, 3])).toEqual([stored[1]?.message])
  expect(await messages.getVisible({ accountId, peerId: accountId }, [1, 2, 3])).toEqual([])
  expect(await messages.getReplyTargets(conversation, [messageId(1), messageId(2)])).toEqual([
    stored[1]?.message,
  ])
})

import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import type { DeleteCommand, EditCommand } from '@/domain/chat/chats/chat_command'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  queueCommand,
  receivedMessage,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { MessagePageDao } from '../messages/message_page_dao'
import { toPrivateMessage } from '../messages/private_message_mapper'
import { ChatCommandRepositoryImpl } from './chat_command_repository_impl'
import { ChatMutationRepositoryImpl } from './chat_mutation_repository_impl'

const now = 1000
const time = { now: () => now }

function open() {
  const database = openMemoryAppDatabase()
  const reported: string[] = []
  const guard = new DefaultGuard({ capture: (error) => reported.push(String(error)) })
  const commands = new ChatCommandRepositoryImpl(database, time, guard)
  const mutations = new ChatMutationRepositoryImpl(database, time, guard)
  const texts = async () => {
    const rows = await database.all<{ value: string }>('SELECT value FROM private_messages ORDER BY id')
    return rows.map(({ value }) => JSON.parse(value).content)
  }
  return { database, commands, mutations, reported, texts }
}

const command = { requestId: 'r', peerUserId: peerId, messageId: messageId(1) }
const edit: EditCommand = { ...command, action: 'edit', expectedRevision: 0, value: '{"content":"new"}' }
const deletion: DeleteCommand = { ...command, action: 'delete' }

it('an edit is shown at once, and undone if the server refuses it', async () => {
  const { commands, database, mutations, texts } = open()
  const message = toPrivateMessage(
    await storeMessage(database, sentMessage(1, { value: '{"content":"old"}' })),
  )
  expect(await mutations.queueEdit(message, edit, now)).toBe('queued')
  expect([await texts(), await commands.pending(accountId)]).toEqual([['new'], [edit]])
  await commands.reject(accountId, 'r', 'not_editable')
  expect([await texts(), await commands.pending(accountId)]).toEqual([['old'], []])

  const again = { ...edit, requestId: 't' }
  await mutations.queueEdit(message, again, now)
  await database.run('UPDATE private_messages SET revision=1,value=?', ['{"content":"from elsewhere"}'])
  await commands.reject(accountId, 't', 'revision_conflict')
  expect(await texts()).toEqual(['from elsewhere'])
  expect(await mutations.queueEdit(message, { ...edit, requestId: 'u' }, now)).toBe('notEditable')
})

it('an accepted edit gives the message its next revision, even if the answer does not name it', async () => {
  const { commands, database, mutations } = open()
  const message = toPrivateMessage(await storeMessage(database, sentMessage(1)))
  await mutations.queueEdit(message, edit, now)
  await commands.settle(accountId, 'r')
  expect(await database.first('SELECT revision FROM private_messages')).toEqual({ revision: 1 })
})

it('a message that is deleted for everyone disappears at once, and returns if the server refuses', async () => {
  const { commands, database, mutations } = open()
  const { id } = await storeMessage(database, receivedMessage(1))
  await storeMessage(database, receivedMessage(2))
  const pages = new MessagePageDao(database)
  const shown = async () => (await pages.getMessages(conversation, now)).map((message) => message.id)
  const unread = () => new LocalUnreadProjection(database).count(conversation, now)
  const told: number[] = []
  database.watchRows('private_messages').subscribe((ids) => told.push(...ids))
  await mutations.deleteMessage(conversation, messageId(1), deletion)
  await mutations.deleteMessage(conversation, messageId(1), { ...deletion, requestId: 's' })
  expect([await shown(), await unread(), await commands.pending(accountId)]).toEqual([[2], 1, [deletion]])
  await commands.reject(accountId, 'r', 'conversation_permission_denied')
  expect([await shown(), await unread(), told]).toEqual([[2, id], 2, [id, id]])
})

it('a conversation is cleared on this device at once, and its messages can return if the server refuses', async () => {
  const { commands, database, mutations, texts } = open()
  const chats = () => database.all('SELECT last_message FROM chats')
  const remove = { requestId: 'a', peerUserId: peerId, action: 'deleteConversation', scope: 'me' } as const
  await storeChat(database)
  for (const message of [receivedMessage(1), sentMessage(2, { message_id: null, status: 0 })])
    await storeMessage(database, message)
  await mutations.clearChat(conversation, messageId(1), remove)
  expect([await texts(), await chats(), await commands.pending(accountId)]).toEqual([[], [], [remove]])
  expect(await mutations.hidden(conversation, messageId(1))).toBe(true)
  await commands.reject(accountId, 'a', 'conversation_permission_denied')
  expect(await mutations.hidden(conversation, messageId(1))).toBe(false)
})

it('messages that the server has cleared meanwhile stay hidden if it refuses a later clearing', async () => {
  const { commands, mutations } = open()
  const clear = { requestId: 'a', peerUserId: peerId, action: 'clear', scope: 'everyone' } as const
  await mutations.clearChat(conversation, messageId(3), clear)
  const cleared = {
    eventId: messageId(9),
    action: 'clear',
    peerUserId: peerId,
    boundary: messageId(2),
  } as const
  await mutations.applyConversationChanges(accountId, [cleared])
  await commands.reject(accountId, 'a', 'conversation_permission_denied')
  const isHidden = (n: number) => mutations.hidden(conversation, messageId(n))
  expect([await isHidden(2), await isHidden(3)]).toEqual([true, false])
})

it('commands are sent in their order, and an unreadable one does not hold up the others', async () => {
  const { commands, database, mutations, reported } = open()
  await queueCommand(database, { action: 'sing' })
  await queueCommand(database, { action: 'edit' }, 'incomingTimedEdit')
  const clear = { requestId: 'b', peerUserId: peerId, action: 'clear', scope: 'everyone' } as const
  await mutations.clearChat(conversation, null, clear)
  await mutations.deleteMessage(conversation, messageId(1), { ...deletion, requestId: 'a' })
  expect((await commands.pending(accountId)).map(({ requestId }) => requestId)).toEqual(['b', 'a'])
  expect(reported).toHaveLength(1)
  expect(await commands.hasUnresolvedControl(conversation)).toBe(true)
  await commands.settle(accountId, 'b')
  expect(await commands.hasUnresolvedControl(conversation)).toBe(false)
})

it('a long conversation is cleared in batches, with its drafts, and other queries run in between', async () => {
  const { database, mutations } = open()
  await storeChat(database)
  await storeMessage(database, receivedMessage(1))
  await database.run(
    `INSERT INTO private_messages(user_account_id,sender_id,receiver_id,message_id,server_order_key,type,value,sent_at,status)
     WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i+1 FROM n WHERE i<2500)
     SELECT user_account_id,sender_id,receiver_id,i,server_order_key,0,'{}',1,2 FROM n,private_messages`,
  )
  await storeMessage(database, sentMessage(6, { message_id: null }))
  const count = async () =>
    (await database.first<{ n: number }>('SELECT COUNT(*) AS n FROM private_messages'))?.n
  const clearing = mutations.clearChat(conversation, messageId(4))
  const meanwhile = await count()
  await clearing
  expect(meanwhile).toBeGreaterThan(1)
  expect(await count()).toBe(0)
  expect(await mutations.hidden(conversation, messageId(4))).toBe(true)
})

import { describe, expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  queueCommand,
  receivedMessage,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { ChatControlDao } from './chat_control_dao'
import { ConversationHeadDao } from './conversation_head_dao'
import { hiddenMessageSql, messageOfRow } from './hidden_messages'

const other = { accountId, peerId: 'c'.repeat(36) }

it.each<[deletions: ('timedOnly' | 'any')[], hidden: boolean, hiddenIfTimed: boolean]>([
  [[], false, false],
  [['timedOnly'], false, true],
  [['any'], true, true],
  [['timedOnly', 'any'], true, true],
  [['any', 'timedOnly'], true, true],
])('after the deletions %j a message is hidden: %s, a timed one: %s', async (deletions, hidden, ifTimed) => {
  const controls = new ChatControlDao(openMemoryAppDatabase())
  for (const kind of deletions) {
    await controls.markDeleted(conversation, messageId(1), { timedOnly: kind === 'timedOnly' })
  }
  expect(await controls.hidden(conversation, messageId(1))).toBe(hidden)
  expect(await controls.hidden(conversation, messageId(1), { timed: true })).toBe(ifTimed)
  expect(await controls.hidden(conversation, messageId(2), { timed: true })).toBe(false)
  expect(await controls.hidden(other, messageId(1), { timed: true })).toBe(false)
})

it('clearing hides messages up to its position, except those without a valid id', async () => {
  const database = openMemoryAppDatabase()
  const messages = [receivedMessage(1), sentMessage(2), receivedMessage(3), sentMessage(4)]
  for (const message of messages) await storeMessage(database, message)
  await storeMessage(database, sentMessage(0, { message_id: null }))
  await storeMessage(database, sentMessage(2, { message_id: 'no position', server_order_key: null }))
  await storeMessage(database, receivedMessage(1, { message_id: messageId(-1), sender_id: other.peerId }))
  await clearThrough(database, 3)

  const visible = await database.all<{ id: number }>(
    `SELECT id FROM private_messages WHERE NOT ${hiddenMessageSql(messageOfRow)}`,
  )
  expect(visible.map(({ id }) => id)).toEqual([4, 5, 6, 7])
  const controls = new ChatControlDao(database)
  const hidden = [3, 4].map((n) => controls.hidden(conversation, messageId(n)))
  expect(await Promise.all(hidden)).toEqual([true, false])
})

it('deleting a message also drops its edits, even refused ones', async () => {
  const database = openMemoryAppDatabase()
  const controls = new ChatControlDao(database)
  const edit = { action: 'edit', messageId: messageId(1) }
  const timedEdit = { ...edit, timed: true }
  const otherEdit = { ...edit, messageId: messageId(2) }
  for (const body of [edit, timedEdit, otherEdit]) await queueCommand(database, body)
  await queueCommand(database, { ...edit, staged: true }, 'incomingTimedEdit')
  await queueCommand(database, { ...edit, refused: true }, 'forbidden')
  const bodies = async () =>
    (await database.all<{ body: string }>('SELECT body FROM chat_pending_command')).map(({ body }) =>
      JSON.parse(body),
    )

  await controls.markDeleted(conversation, messageId(1), { timedOnly: true })
  expect(await bodies()).toEqual([edit, otherEdit, { ...edit, refused: true }])
  await controls.markDeleted(conversation, messageId(1))
  expect(await bodies()).toEqual([otherEdit])
})

it.each<[action: string, error: string | null, isUnresolved: boolean]>([
  ['clear', null, true],
  ['deleteConversation', null, true],
  ['edit', null, false],
  ['clear', 'forbidden', false],
])(
  'a command "%s" with the error %s counts as a pending clearing: %s',
  async (action, error, isUnresolved) => {
    const database = openMemoryAppDatabase()
    await queueCommand(database, { action }, error)
    const controls = new ChatControlDao(database)
    expect(await controls.hasUnresolvedControl(conversation)).toBe(isUnresolved)
    expect(await controls.hasUnresolvedControl(other)).toBe(false)
  },
)

describe('the newest known message', () => {
  it.each<[noted: number[], stored: number[], newest: number | null]>([
    [[], [], null],
    [[2, 1], [], 2],
    [[1], [3, 2], 3],
    [[4], [3], 4],
  ])('is the newest of the noted messages %j and the stored ones %j', async (noted, stored, newest) => {
    const database = openMemoryAppDatabase()
    const heads = new ConversationHeadDao(database)
    for (const n of noted) await heads.noteHead(conversation, messageId(n))
    for (const n of stored) await storeMessage(database, n % 2 ? sentMessage(n) : receivedMessage(n))
    await heads.noteHead(conversation, 'no position')
    expect(await heads.latestKnownMessageId(conversation)).toBe(newest && messageId(newest))
  })
})

/*
 * Runs the repository against an in-memory database and checks what is left in its tables. The
 * `open` helper builds a new database, a clock that stands still and a guard whose reports are
 * kept as strings, so that the tests share no state. The helpers `deletion`, `edit` and `clearing`
 * build the incoming changes, and their event ids follow from their arguments, which lets a test
 * name the cursor it expects. The tests go from edits and deletions of messages to cleared and
 * deleted conversations, and end with the order of cursors.
 */
import { describe, expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { type ConversationChange, readMessageChange } from '@/domain/chat/chats/chat_change'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageId } from '@/domain/test/sample_ids'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  peerId,
  receivedMessage,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { ConversationSyncDao } from '../history/conversation_sync_dao'
import { ChatMutationRepositoryImpl } from './chat_mutation_repository_impl'

/**
 * The clock and the expiry times in the rows share this value, so a message with `expires_at: now`
 * is exactly at its limit and already counts as expired.
 */
const now = 1000

function open() {
  const database = openMemoryAppDatabase()
  const reported: string[] = []
  const guard = new DefaultGuard({ capture: (error) => reported.push(String(error)) })
  const mutations = new ChatMutationRepositoryImpl(database, { now: () => now }, guard)
  // Returns local row ids, not message ids. They follow the order of insertion, so the expected
  // lists below depend on the order in which a test stores its messages.
  const stored = async () =>
    (await database.all<{ id: number }>('SELECT id FROM private_messages ORDER BY id')).map(({ id }) => id)
  // Reads one row without an order, so it suits tests that store a single message. If the row is
  // gone, parsing the empty string throws and the test fails.
  const text = async () => {
    const message = await database.first<{ value: string }>('SELECT value FROM private_messages')
    return JSON.parse(message?.value ?? '').content
  }
  return { database, mutations, reported, stored, text }
}

/**
 * The event id equals the message id unless a test passes its own, as the cursor test does to send
 * events 2 and 1 for the same message.
 */
const deletion = (n: number, event = n) =>
  readMessageChange({ action: 'delete', messageId: messageId(n), eventId: messageId(event) })

/**
 * The new text is the revision itself, and the event id is 10 plus the revision: `edit(1, 2)`
 * carries event 12 and the text "2".
 */
const edit = (n: number, messageRevision: number, changes = {}) =>
  readMessageChange({
    action: 'edit',
    messageId: messageId(n),
    eventId: messageId(10 + messageRevision),
    messageRevision,
    value: `{"content":"${messageRevision}"}`,
    ...changes,
  })

/**
 * Event ids start above 100 to keep them apart from the boundary: `clearing(3)` clears up to
 * message 3 and carries event 103.
 */
const clearing = (n: number, action: ConversationChange['action'] = 'clear'): ConversationChange => ({
  eventId: messageId(100 + n),
  action,
  peerUserId: peerId,
  boundary: messageId(n),
})

describe('an edit', () => {
  // The `columns` set the state of the stored message before the edit arrives. An expected text of
  // '' means that the edit has not touched it, and '1' that the text of revision 1 was taken over.
  it.each<
    [
      name: string,
      columns: Parameters<typeof receivedMessage>[1],
      change: ReturnType<typeof edit>,
      text: string,
    ]
  >([
    ['replaces the text if it is newer', {}, edit(1, 1), '1'],
    ['of the same revision confirms the user’s own', { revision: 1 }, edit(1, 1), '1'],
    ['of the same revision does not change a timed message', { revision: 1, ttl_seconds: 5 }, edit(1, 1), ''],
    ['that is older changes nothing', { revision: 2 }, edit(1, 1), ''],
    ['does not change an expired message', { expires_at: now }, edit(1, 1), ''],
    [
      'has no effect if it says that the message has expired',
      {},
      edit(1, 1, { expired: true, value: null }),
      '',
    ],
    ['does not change a message of another conversation', { sender_id: 'c'.repeat(36) }, edit(1, 1), ''],
  ])('%s', async (_, columns, change, expected) => {
    const { database, mutations, text } = open()
    await storeMessage(database, receivedMessage(1, columns))
    await mutations.apply(conversation, [change])
    expect(await text()).toBe(expected)
  })

  it('that is damaged is reported and does not hold up other changes', async () => {
    const { database, mutations, reported, text } = open()
    await storeMessage(database, receivedMessage(1))
    // The value of the second edit is cut off in the middle of a string, so it cannot be parsed.
    // The first one has to be stored all the same.
    await mutations.apply(conversation, [edit(1, 1), edit(1, 2, { value: '"half' })], { replay: true })
    expect(await text()).toBe('1')
    // Event 12 belongs to the damaged edit. If the cursor stopped at 11, the same damaged edit
    // would be replayed again and again.
    expect(await mutations.cursor(accountId, peerId)).toBe(messageId(12))
    expect(reported).toEqual(['FormatException: An edited message is no JSON object'])
  })
})

describe('a message that is deleted elsewhere', () => {
  it('is removed for good, and its file is noted for deletion', async () => {
    const { database, mutations, stored } = open()
    await storeMessage(database, receivedMessage(1, { type: 2, value: '{"content":"file"}' }))
    await storeMessage(database, receivedMessage(2))
    await storeChat(database, { unread_message_count: 2 })
    // Message 3 is not stored, so this covers both a deletion that finds its message and one that
    // comes too early.
    await mutations.apply(conversation, [deletion(1), deletion(3)])
    expect(await stored()).toEqual([2])
    // Both stored messages were received and counted as unread, so removing one of them leaves 1.
    expect(await database.first('SELECT unread_message_count AS count FROM chats')).toEqual({ count: 1 })
    const cleanup = await database.first<{ body: string }>('SELECT body FROM chat_media_cleanup')
    expect(JSON.parse(cleanup?.body ?? '')).toMatchObject({ id: 1, type: 2, value: '{"content":"file"}' })
    // The deletion of message 3 has arrived before the message itself.
    expect(await mutations.hidden(conversation, messageId(3))).toBe(true)
    // Live changes do not move the cursor, because earlier changes may be missing and have to be replayed.
    expect(await mutations.cursor(accountId, peerId)).toBeNull()
  })

  it('stays, and the cursor does not move, if the changes are not wanted any more', async () => {
    const { database, mutations, stored } = open()
    await storeMessage(database, receivedMessage(1))
    // The work is already unwanted when it starts. The deletion is written inside a transaction,
    // and the rejection has to undo it together with the cursor.
    const applying = mutations.apply(conversation, [deletion(1)], { replay: true, isCurrent: () => false })
    await expect(applying).rejects.toThrow(ObsoleteWorkException)
    expect([await stored(), await mutations.cursor(accountId, peerId)]).toEqual([[1], null])
  })
})

describe('a conversation that is cleared elsewhere', () => {
  async function openChat() {
    const all = open()
    for (const message of [receivedMessage(1), sentMessage(2), receivedMessage(3)]) {
      await storeMessage(all.database, message)
    }
    // This message becomes row 4. It has no message id and waits to be sent, so clearing must
    // leave it alone whatever the boundary is.
    await storeMessage(all.database, sentMessage(0, { message_id: null, status: 0 }))
    // The head key has to belong to message 3, because `clearHistory` compares it with the
    // boundary to decide whether the preview is cleared too.
    const newest = { last_message_id: messageId(3), head_order_key: MessagePosition.key(messageId(3)) }
    await storeChat(all.database, { ...newest, last_message: 'three', unread_message_count: 2 })
    const chat = () => all.database.first('SELECT last_message,unread_message_count FROM chats')
    return { ...all, chat }
  }

  it('loses its messages up to the boundary, except those that wait to be sent', async () => {
    const { chat, database, mutations, stored } = await openChat()
    // Row 5 has no message id either, but its status is 5 instead of 0. It goes with the first
    // clearing, while row 4 stays.
    await storeMessage(database, sentMessage(1, { message_id: null, status: 5 }))
    await mutations.applyConversationChanges(accountId, [clearing(2)])
    // Rows 1 and 2 lie within the boundary. Message 3 is still there, so it remains the preview
    // and the one unread message.
    expect([await stored(), await chat()]).toEqual([
      [3, 4],
      { last_message: expect.stringContaining(messageId(3)), unread_message_count: 1 },
    ])
    await mutations.applyConversationChanges(accountId, [clearing(3)])
    // With message 3 gone, the preview falls back to the waiting message, which is recognised by
    // its missing message id.
    expect([await stored(), await chat()]).toEqual([
      [4],
      { last_message: expect.stringContaining('"messageId":null'), unread_message_count: 0 },
    ])
    expect(await mutations.hidden(conversation, messageId(1))).toBe(true)
  })

  it('is cleared only once, even if the change comes again', async () => {
    const { database, mutations, stored } = await openChat()
    await mutations.applyConversationChanges(accountId, [clearing(3)])
    // Puts message 1 back as row 5 after the clearing. If the repeated change were carried out
    // again, this row would disappear.
    await storeMessage(database, receivedMessage(1))
    const history = new ConversationSyncDao(database)
    const known = { ...(await history.syncState(conversation)), gapBefore: messageId(5) }
    // Clearing also deletes the coverage record of the history, so a sync state that survives
    // unchanged is a second sign that the repeated change did nothing.
    await history.saveSyncState(conversation, known)
    await mutations.applyConversationChanges(accountId, [clearing(3)], { replay: true })
    expect(await stored()).toEqual([4, 5])
    expect(await history.syncState(conversation)).toEqual(known)
    // The replay still counts for the cursor. It moves the one of the account to event 103 and
    // leaves the one of the single conversation unset.
    expect([await mutations.cursor(accountId), await mutations.cursor(accountId, peerId)]).toEqual([
      messageId(103),
      null,
    ])
  })

  it.each<[boundary: number, draft: boolean, isListed: boolean]>([
    [3, false, false],
    [3, true, true],
    [2, false, true],
  ])('deleted up to message %s of 3, with a draft: %s, stays on the list: %s', async (n, draft, isListed) => {
    const { chat, database, mutations } = await openChat()
    // The waiting row 4 from `openChat` serves as the draft, so the cases without a draft have to
    // remove it first.
    if (!draft) await database.run('DELETE FROM private_messages WHERE message_id IS NULL')
    await mutations.applyConversationChanges(accountId, [clearing(n, 'deleteConversation')])
    // The chat leaves the list only if nothing is left in it: message 3 keeps it there with
    // boundary 2, and the draft does so with boundary 3.
    expect((await chat()) !== null).toBe(isListed)
  })
})

it('a cursor never moves back', async () => {
  const { mutations } = open()
  // Two separate calls are needed here. Within one call the newest event would be picked from the
  // list, and the stored cursor would never be asked to go back.
  for (const event of [2, 1]) await mutations.apply(conversation, [deletion(1, event)], { replay: true })
  expect(await mutations.cursor(accountId, peerId)).toBe(messageId(2))
})

/*
 * Checks how the encrypted edit of a timed message is merged into the message, and how
 * `PendingEditDao` keeps an edit until its message is there. The merge is tried directly on JSON
 * payloads. The DAO tests store edits first, in a fresh in-memory database, and then look at what
 * `decorate` returns or at which rows are left.
 */
import { describe, expect, it } from 'vitest'
import { mergeTimedText } from '@/domain/chat/messages/timed_text_edit'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  queueCommand,
  receivedMessage,
  sealedText,
  timedPayload,
} from '@/infrastructure/database/test/sample_messages'
import { PendingEditDao } from './pending_edit_dao'

const day = 24 * 60 * 60 * 1000

describe('a new text for a timed message', () => {
  it.each<[name: string, members: Record<string, unknown>]>([
    ['another lifetime', { ttlSeconds: 31 }],
    ['two lifetimes', { ttl_seconds: 31 }],
    ['another key', { targetKeyVersion: 3 }],
    ['no encryption', { encryptionType: 'none' }],
    ['an unencrypted text', { content: 'hello' }],
    ['a damaged key', { encryptedMessageKey: `${sealedText('k')}:` }],
    ['a short nonce', { content: sealedText('b').slice(4) }],
    ['an empty encrypted text', { content: sealedText('b').replace(/[^:]*$/, '') }],
  ])('is refused with %s', (_, members) => {
    const edit = JSON.stringify(timedPayload('b', members))
    // The 30 is the lifetime of the stored message, which `decorate` takes from `ttl_seconds`. On
    // null, `decorate` keeps the old text.
    expect(mergeTimedText(JSON.stringify(timedPayload('a')), 30, edit)).toBeNull()
  })

  it('replaces the old text, and keeps the names of its fields', () => {
    // Renames two fields, so that the stored message and the edit use different names for the same
    // content.
    const { content: value, encryptedMessageKey: messageKey, ...rest } = timedPayload('a')
    const merged = mergeTimedText(
      JSON.stringify({ value, messageKey, ...rest, more: 1 }),
      30,
      JSON.stringify(timedPayload('b')),
    )
    expect(JSON.parse(merged ?? '')).toEqual({
      value: sealedText('b'),
      messageKey: sealedText('b'),
      ...rest,
      more: 1,
    })
  })
})

describe('an edit of a timed message that came before the message', () => {
  const edit = (revision: number, letter: string, actorUserId = peerId) => ({
    actorUserId,
    messageRevision: revision,
    editedAt: 7,
    value: JSON.stringify(timedPayload(letter)),
  })
  const message = receivedMessage(1, { ttl_seconds: 30, value: JSON.stringify(timedPayload('a')) })

  // Edits are staged at time 0 and end at 7 * day, and that moment itself is already too late. In
  // the second row 'c' wins over 'd', because a staged edit gives way only to a higher revision,
  // not to an equal one.
  it.each<[name: string, edits: ReturnType<typeof edit>[], later: number, text: string, revision: number]>([
    ['waits for it', [edit(1, 'b')], 6 * day, 'b', 1],
    ['is the newest one', [edit(2, 'c'), edit(1, 'b'), edit(2, 'd')], 0, 'c', 2],
    ['is given up after a week', [edit(1, 'b')], 7 * day, 'a', 0],
    ['must come from the sender', [edit(1, 'b', accountId)], 0, 'a', 0],
  ])('%s', async (_, edits, later, text, revision) => {
    const pending = new PendingEditDao(openMemoryAppDatabase())
    for (const staged of edits) await pending.stageTimedEdit(conversation, messageId(1), staged, 0)
    const stored = await pending.decorate(message, later)
    expect([JSON.parse(stored.value), stored.revision]).toEqual([timedPayload(text), revision])
    // The first copy of the message has used up the edit, whether it was applied or not.
    expect(await pending.decorate(message, 0)).toEqual({ ...message, revision: 0 })
  })

  it('is dropped if it is the oldest of more than 1000', async () => {
    const database = openMemoryAppDatabase()
    const pending = new PendingEditDao(database)
    await database.transaction(async () => {
      for (let n = 0; n <= 1000; n++) {
        // Edit 500 gets the earliest `stagedUntil`, although it is neither the first nor the last
        // row, so the order of insertion cannot decide. The 1001st edit pushes it out.
        await pending.stageTimedEdit(conversation, messageId(n), edit(1, 'b'), n === 500 ? 0 : 1)
      }
    })
    const staged = await database.all<{ request_id: string }>('SELECT request_id FROM chat_pending_command')
    expect(staged.length).toBe(1000)
    expect(staged.some(({ request_id }) => request_id.endsWith(messageId(500)))).toBe(false)
  })
})

// A missing revision counts as 0, which equals `expectedRevision`, so the local text covers the
// received one. With revision 1 the pending edit is based on an older text, and the server's text
// stays.
it.each<[revision: number | undefined, value: string]>([
  [undefined, 'mine'],
  [1, 'theirs'],
])('revision %s of a message arrives while an edit is pending: the text is %s', async (revision, value) => {
  const database = openMemoryAppDatabase()
  const body = {
    action: 'edit',
    requestId: 'r',
    peerUserId: peerId,
    messageId: messageId(1),
    expectedRevision: 0,
    value: 'mine',
    previousValue: 'older',
    localEditedAt: 7,
  }
  await queueCommand(database, body)
  const stored = await new PendingEditDao(database).decorate(
    receivedMessage(1, { value: 'theirs', revision }),
    0,
  )
  expect(stored.value).toBe(value)
})

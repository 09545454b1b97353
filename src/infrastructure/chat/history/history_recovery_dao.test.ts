/*
 * Exercises `HistoryRecoveryDao` on in-memory databases: when a message is noted as missing, where
 * that is reported, and which pages settle it. Every test opens a database of its own and works
 * with the namespace of that database, because a saved state counts as evidence only under it. The
 * tests for pages first note message 5 and start a request, since the outcome depends on the noted
 * message, the open request and the state after the page together.
 */
import { firstValueFrom, take, toArray } from 'rxjs'
import { describe, expect, it } from 'vitest'
import { type ConversationSyncState, emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import type { HistoryMode } from '@/domain/chat/history/history_request'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { ConversationSyncDao } from './conversation_sync_dao'
import { HistoryRecoveryDao, historyRecoveryEvidenceExistsSql } from './history_recovery_dao'
import { HistoryRequestDao } from './history_request_dao'

/**
 * The returned `state` is empty except for the real namespace of this database. With an invented
 * one, the evidence query would not match the state.
 */
async function open() {
  const database = openMemoryAppDatabase()
  const states = new ConversationSyncDao(database)
  const namespace = await states.databaseNamespace(accountId)
  return { database, states, recovery: new HistoryRecoveryDao(database), state: emptySyncState(namespace) }
}

describe('a message that the server has', () => {
  it.each<[name: string, stored: NewPrivateMessage | null, cleared: number, isMissing: boolean]>([
    ['is missing if it is not stored', null, 0, true],
    ['is not missing if it is stored', receivedMessage(3), 0, false],
    ['is not missing if it is stored as an own one', sentMessage(3), 0, false],
    ['is missing if it is stored as a timed one', receivedMessage(3, { ttl_seconds: 5 }), 0, true],
    ['is missing if it is in another chat', receivedMessage(3, { sender_id: 'c'.repeat(36) }), 0, true],
    ['is not missing if it was cleared', null, 3, false],
  ])('%s', async (_, stored, cleared, isMissing) => {
    const { database, recovery, states, state } = await open()
    if (stored) await storeMessage(database, stored)
    if (cleared) await clearThrough(database, cleared)
    // Nothing is noted yet, so `isMissing` alone decides. Its query accepts only untimed messages
    // between these two users, which is why a timed copy or one from another chat still leaves
    // message 3 missing.
    await recovery.confirmMissingHistoryHead(conversation, messageId(3))
    const { confirmedRecoveryHead } = await states.savedState(conversation, state.namespace)
    expect(confirmedRecoveryHead).toBe(isMissing ? messageId(3) : null)
  })

  it('is reported as missing for many conversations, for one, and in the list of chats', async () => {
    const { database, recovery, states, state } = await open()
    const chats = 'SELECT peer_id FROM chats WHERE '
    await storeChat(database)
    await storeChat(database, { peer_id: 'c'.repeat(36) })
    // Subscribes before the changes below, so that the first value is the initial `false`. The
    // promise settles only after three values.
    const changes = firstValueFrom(recovery.watchHistoryRecoveryNeeded(conversation).pipe(take(3), toArray()))
    // Gives the other chat a saved state without a missing message, to show that a state alone is
    // no evidence.
    await states.saveSyncState({ ...conversation, peerId: 'c'.repeat(36) }, state)
    // Message 2 is older than the noted 3, so `raise` keeps 3 and the second call saves nothing.
    for (const n of [3, 2]) await recovery.confirmMissingHistoryHead(conversation, messageId(n))
    expect((await states.savedState(conversation, state.namespace)).confirmedRecoveryHead).toBe(messageId(3))
    expect(await recovery.peersNeedingHistoryRecovery(accountId, ['c'.repeat(36), peerId])).toEqual(
      new Set([peerId]),
    )
    expect(await database.all(chats + historyRecoveryEvidenceExistsSql)).toEqual([{ peer_id: peerId }])
    // Message 3 remains noted, but under a namespace that differs from the installation's, so the
    // join in the evidence query drops it.
    await states.saveSyncState(conversation, {
      ...state,
      namespace: 'old',
      confirmedRecoveryHead: messageId(3),
    })
    expect(await database.all(chats + historyRecoveryEvidenceExistsSql)).toEqual([])
    expect(await changes).toEqual([false, true, false])
  })
})

describe('a page that comes while message 5 is missing', () => {
  // A `head` of 0 means that the page told of no newer message, and a `left` of null that nothing
  // is missing any more.
  type Page = [mode: HistoryMode, state: Partial<ConversationSyncState>, reachedHead: boolean, head: number]
  const upTo = (n: number) => ({ ranges: [[messageId(1), messageId(n)] as const] })

  it.each<[...Page, left: number | null]>([
    ['latest', { ...upTo(5), forwardSnapshot: messageId(5) }, true, 0, null],
    ['latest', { ...upTo(5), forwardSnapshot: messageId(5) }, false, 0, 5],
    ['latest', { ...upTo(4), forwardSnapshot: messageId(5) }, true, 0, 5],
    ['latest', { ...upTo(5), forwardSnapshot: messageId(4) }, true, 0, 5],
    // Without a `forwardSnapshot`, the `expectedHead` of the request counts.
    ['latest', upTo(5), true, 0, null],
    ['jump', { forwardSnapshot: messageId(5) }, true, 0, null],
    ['forward', { forwardSnapshot: messageId(5) }, true, 0, 5],
    ['forward', upTo(5), false, 7, 7],
    ['forward', upTo(5), false, 4, 5],
    ['latest', upTo(8), true, 7, null],
  ])('%s with %j (end reached: %s, newer: %s) misses %s', async (mode, known, reachedHead, head, left) => {
    const { database, recovery, state } = await open()
    await recovery.confirmMissingHistoryHead(conversation, messageId(5))
    // Without an open request, `closes` would return false in every row. Its `expectedHead` of 5
    // is just enough for the rows without a `forwardSnapshot`, because only a snapshot older than
    // the missing message is rejected.
    await new HistoryRequestDao(database).startHistoryRequest({
      ...conversation,
      sessionId: 's',
      epoch: 'e',
      expectedHead: messageId(5),
      mode,
      snapshot: null,
    })
    const evidence = { reachedHead, head: head ? messageId(head) : null }
    // Closing the old message comes before raising the new one. With `upTo(5)`, an unreached end
    // and head 7, message 5 stays noted and is then replaced by 7; head 4 is older and changes
    // nothing. With `upTo(8)` and the end reached, 5 is closed and 7 is covered, so nothing is
    // left.
    const kept = await recovery.retainHistoryRecoveryEvidence(conversation, { ...state, ...known }, evidence)
    expect(kept.confirmedRecoveryHead).toBe(left && messageId(left))
  })
})

it('the newest message of the stored history is one that the server knows and that is not timed', async () => {
  const { database, recovery } = await open()
  expect(await recovery.localHistoryHead(conversation)).toBeNull()
  await storeMessage(database, sentMessage(1))
  await storeMessage(database, receivedMessage(2))
  await storeMessage(database, receivedMessage(3, { ttl_seconds: 5 }))
  await storeMessage(database, sentMessage(4, { message_id: null }))
  // Own and received messages are searched separately and then compared by order key, so 2 wins
  // over 1. Message 3 drops out as timed, and 4 because it has no server id.
  expect(await recovery.localHistoryHead(conversation)).toBe(messageId(2))
})

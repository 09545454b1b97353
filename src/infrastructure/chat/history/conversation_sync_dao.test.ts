/*
 * Checks the id that an account gets for its database, and how a saved sync state is read back.
 * The id decides whether a state counts at all, so the tests save states under the right id, under
 * a foreign one and as broken JSON.
 */
import { expect, it } from 'vitest'
import { emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import { databaseNamespaceSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  storeChat,
} from '@/infrastructure/database/test/sample_messages'
import { ConversationSyncDao, coverageKey } from './conversation_sync_dao'

const open = () => {
  const database = openMemoryAppDatabase()
  return { database, records: new AccountRecords(database), states: new ConversationSyncDao(database) }
}

it('each account keeps the first id that it got for the database', async () => {
  const { states } = open()
  // The first two calls race for the same account: both may find no id, yet they must end up with
  // the one that was stored first.
  const names = await Promise.all([accountId, accountId, peerId].map((id) => states.databaseNamespace(id)))
  expect(new Set(names)).toEqual(new Set([names[0], names[2]]))
  expect(names[0]).not.toBe(names[2])
  expect(await states.databaseNamespace(accountId)).toBe(names[0])
})

// The later of the two heads wins, whichever side it comes from: with 2 saved and 1 in the chat,
// the result stays 2.
it.each<[saved: number | null, chatHead: number | null, serverHead: number | null]>([
  [null, null, null],
  [2, null, 2],
  [2, 3, 3],
  [2, 1, 2],
])('returns the newer message of state (%s) and chat (%s): %s', async (saved, chatHead, serverHead) => {
  const { database, states } = open()
  const id = (n: number | null) => (n === null ? null : messageId(n))
  const namespace = await states.databaseNamespace(accountId)
  if (saved) await states.saveSyncState(conversation, { ...emptySyncState(namespace), serverHead: id(saved) })
  await storeChat(database, { head_message_id: id(chatHead) })
  expect(await states.syncState(conversation)).toEqual({
    ...emptySyncState(namespace),
    serverHead: id(serverHead),
  })
})

it('a state that is damaged or belongs to another database counts as empty', async () => {
  const { database, records, states } = open()
  const state = { ...emptySyncState('old'), historyExhausted: true }
  await states.saveSyncState(conversation, state)
  // The chat has a head, but it must not show up in the result: a foreign state gives a fully
  // empty one.
  await storeChat(database, { head_message_id: messageId(1) })
  const namespace = await states.databaseNamespace(accountId)
  expect(await states.syncState(conversation)).toEqual(emptySyncState(namespace))
  expect(await states.savedState(conversation, namespace)).toEqual(emptySyncState(namespace))

  // Renaming the database to "old" makes the same record valid again, which shows that reading it
  // as foreign did not delete it.
  await records.putText(accountId, databaseNamespaceSettingKey, 'old')
  expect(await states.savedState(conversation, 'old')).toEqual(state)
  // The JSON breaks off in the middle, so only the parsing can fail here, not the check of the id.
  await records.putText(accountId, coverageKey(peerId), '{"namespace":"old","ranges":[["')
  expect(await states.savedState(conversation, 'old')).toEqual(emptySyncState('old'))
})

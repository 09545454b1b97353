/*
 * Follows a history request from its start through its pages to the check after the last one. The
 * first group covers which pages `HistoryRequestDao` accepts; the second covers what
 * `HistoryCheckDao` writes to the chat and to the account's records. Both DAOs compare the given
 * session with the open request, so each test has to start a request before it can advance or
 * check one. The shared `request` is copied with changes where a test needs another session or
 * mode.
 */
import { describe, expect, it } from 'vitest'
import { type ConversationSyncState, emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import type { HistoryMode, HistoryRequest } from '@/domain/chat/history/history_request'
import { AccountRecords } from '@/infrastructure/account/account_records'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  queueCommand,
  storeChat,
} from '@/infrastructure/database/test/sample_messages'
import { ConversationSyncDao } from './conversation_sync_dao'
import { historyCheckKey } from './history_check'
import { HistoryCheckDao } from './history_check_dao'
import { HistoryRequestDao } from './history_request_dao'

const request: HistoryRequest = {
  ...conversation,
  sessionId: 'first',
  epoch: 'e',
  expectedHead: messageId(5),
  mode: 'latest',
  snapshot: null,
}

const open = () => {
  const database = openMemoryAppDatabase()
  return { database, requests: new HistoryRequestDao(database) }
}

describe('the pages of a request', () => {
  it('are accepted in order, each once, until the next request', async () => {
    const { requests } = open()
    // Turns any rejection into `false`, whatever its reason. The reason itself is checked in the
    // next test.
    const accepts = (session: string, page: number) =>
      requests.advanceHistoryRequest(conversation, session, page).then(
        () => true,
        () => false,
      )
    expect(await accepts('first', 0)).toBe(false)
    await requests.startHistoryRequest(request)
    // Page 0 is due, so page 1 is refused. The refusal uses nothing up: page 0 is still accepted
    // afterwards.
    expect(await accepts('first', 1)).toBe(false)
    expect(await accepts('first', 0)).toBe(true)
    expect(await accepts('first', 0)).toBe(false)
    await requests.cancelHistoryRequest(conversation, 'second')
    expect(await accepts('first', 1)).toBe(true)
    // Page 2 would be next for `first`, but the new request has taken its place, so the session no
    // longer matches.
    await requests.startHistoryRequest({ ...request, sessionId: 'second' })
    expect(await accepts('first', 2)).toBe(false)
    await requests.cancelHistoryRequest(conversation, 'second')
    expect(await accepts('second', 0)).toBe(false)
  })

  it('are refused while the server does not know that the conversation was cleared', async () => {
    const { database, requests } = open()
    await requests.startHistoryRequest(request)
    await queueCommand(database, { action: 'clear' })
    const refused = 'Pending conversation control'
    await expect(requests.advanceHistoryRequest(conversation, 'first', 0)).rejects.toThrow(refused)
    await expect(requests.startHistoryRequest({ ...request, sessionId: 'second' })).rejects.toThrow(refused)
    // Neither refusal replaced the session or moved the page counter.
    expect(await requests.openRequest(conversation)).toMatchObject({ session: 'first', page: 0 })
  })
})

describe('after the last page of a request', () => {
  const nothingNew = { latest: null, latestRevision: 0, incoming: null }
  const range = (...ends: [number, number]) => ends.map(messageId) as [string, string]

  // In mode `jump`, messages up to the `forwardSnapshot` may be skipped. Head 5 with snapshot 5 is
  // therefore complete, while with snapshot 4 it is newer than the skipped part and still needed.
  // Mode `forward` has no such exception and needs message 5 within a range.
  it.each<[mode: HistoryMode, state: Partial<ConversationSyncState>, isNeeded: boolean]>([
    ['latest', { ranges: [range(1, 5)] }, false],
    ['latest', { ranges: [range(1, 4)] }, true],
    // These two do not reach the newest message, so the stored flag stays.
    ['backward', { ranges: [range(1, 5)] }, true],
    ['latest', { ranges: [range(1, 5)], hasMoreNewer: true }, true],
    ['jump', { forwardSnapshot: messageId(5) }, false],
    ['jump', { forwardSnapshot: messageId(4) }, true],
    ['forward', { forwardSnapshot: messageId(5) }, true],
  ])('in mode %s, the state %j leaves the chat incomplete: %s', async (mode, known, isNeeded) => {
    const { database, requests } = open()
    const states = new ConversationSyncDao(database)
    // No ordinary head is noted, so the check falls back to the message in the preview, which is
    // 5. The flag starts as true to reveal the cases that leave it alone.
    await storeChat(database, { last_message_id: messageId(5), history_sync_needed: true })
    await requests.startHistoryRequest({ ...request, mode })
    const state = { ...emptySyncState(await states.databaseNamespace(accountId)), ...known }
    // The check also reads the state from the database, so passing it as an argument is not
    // enough.
    await states.saveSyncState(conversation, state)
    const checks = new HistoryCheckDao(database)
    // The second run must change nothing. The update only touches a chat whose flag differs, so
    // `projection_version` rises to 1 when the flag is cleared and stays 0 otherwise.
    for (let time = 1; time <= 2; time++) {
      await checks.completeHistoryCheck(conversation, 'first', state, nothingNew)
    }
    expect(await database.first('SELECT history_sync_needed,projection_version FROM chats')).toEqual({
      history_sync_needed: Number(isNeeded),
      projection_version: Number(!isNeeded),
    })
    await expect(checks.completeHistoryCheck(conversation, 'second', state, nothingNew)).rejects.toThrow()
  })

  it('the result is stored', async () => {
    const { database, requests } = open()
    await storeChat(database, { last_message_id: messageId(5), latest_incoming_message_id: messageId(4) })
    await requests.startHistoryRequest(request)
    // `head` becomes 6, the later of the expected 5 and this snapshot. That is not behind target
    // 5, so `deferred` can only come from the unexplained projection.
    const state = { ...emptySyncState('n'), ranges: [range(1, 6)], forwardSnapshot: messageId(6) }
    // The page's newest incoming message, 3, is older than the 4 that the chat already shows, so
    // `incomingMax` stays 4.
    const newest = { latest: messageId(6), latestRevision: 1, incoming: messageId(3) }
    await new HistoryCheckDao(database).completeHistoryCheck(conversation, 'first', state, newest)
    const check = await new AccountRecords(database).getText(accountId, historyCheckKey(peerId))
    expect(JSON.parse(check ?? '')).toEqual({
      namespace: 'n',
      epoch: 'e',
      checked: true,
      head: messageId(6),
      target: messageId(5),
      projection: { visible: messageId(5), revision: 0, incoming: messageId(4) },
      latest: messageId(6),
      latestRevision: 1,
      incomingMax: messageId(4),
      // The sync state was not saved, so it proves nothing yet.
      deferred: true,
    })
  })
})

/*
 * Checks the order in which `MetadataPageDao` lets pages of the conversation list count, and which
 * pages mark conversations for syncing. Both tests start from a current run named `run` and send
 * pages made by `page`.
 */
import { expect, it } from 'vitest'
import type { MetadataPage } from '@/domain/entities/chat/metadata_page'
import { openMemoryAppDatabase } from '../../memory_app_database'
import { accountId, peerId } from '../../test/sample_messages'
import { AccountRecords } from '../account_records'
import { needsSyncKey } from '../history/conversation_sync_dao'
import { MetadataPageDao } from './metadata_page_dao'

async function open() {
  const database = openMemoryAppDatabase()
  const records = new AccountRecords(database)
  // Pages are compared with this run's id; without the record each of them would be refused.
  await records.putText(accountId, 'chat.metadata.active', 'run')
  return { records, pages: new MetadataPageDao(database) }
}

const page = (requestCursor: string | null, nextCursor: string | null, changes = {}): MetadataPage => ({
  accountId,
  sessionId: 'run',
  requestCursor,
  nextCursor,
  hasMore: nextCursor !== null,
  conversations: [],
  ...changes,
})

it('pages count in their order, each once, until the last one ends the run', async () => {
  const { pages, records } = await open()
  const first = page(null, 'b')
  const last = page('b', null)
  // `true` accepts a page, `false` completes it. `last` asks for cursor `b`, so it is refused
  // until `first`, which hands out `b`, has been accepted and completed. Repeats are refused
  // because the phase has moved on, and after `last` completes no run is current, so even `first`
  // is refused.
  const steps: [accept: boolean, page: MetadataPage, counts: boolean][] = [
    [true, last, false],
    [false, first, false],
    [true, page(null, 'b', { sessionId: 'earlier' }), false],
    [true, first, true],
    [true, first, false],
    [true, last, false],
    [false, last, false],
    [false, first, true],
    [false, first, false],
    [true, first, false],
    [true, last, true],
    [false, last, true],
    [false, last, false],
    [true, first, false],
  ]
  const found: boolean[] = []
  for (const [accept, one] of steps) {
    found.push(await (accept ? pages.acceptMetadataPage(one) : pages.completeMetadataPage(one)))
  }
  expect(found).toEqual(steps.map(([, , counts]) => counts))
  expect(await records.getText(accountId, 'chat.list.server_sync_completed')).toBe('true')
  expect(await records.getText(accountId, 'chat.metadata.active')).toBeNull()
})

it('an accepted page marks its conversations as changed, a refused one does not', async () => {
  const { pages, records } = await open()
  const mark = () => records.getText(accountId, needsSyncKey(peerId))
  // Two heads for one peer: the later one wins by position, although its `updatedAt` is null.
  const conversations = [1, null].map((updatedAt) => ({ peerId, updatedAt }))
  // Refused, since a run begins with the page whose request cursor is null.
  await pages.acceptMetadataPage(page('b', null, { conversations }))
  expect(await mark()).toBeNull()
  await pages.acceptMetadataPage(page(null, null, { conversations }))
  expect(JSON.parse((await mark()) ?? '')).toEqual({ updatedAt: null, needsSync: true })
})

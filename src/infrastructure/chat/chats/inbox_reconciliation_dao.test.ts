import { expect, it } from 'vitest'
import type { RecoveredWindow } from '@/application/chat/catching_up/inbox_reconciliation_store'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { accountId, queueCommand, storeChat } from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { ConversationSyncDao } from '../history/conversation_sync_dao'
import { InboxReconciliationDao } from './inbox_reconciliation_dao'

const peer = (n: number) => String(n).padStart(36, '0')

async function open() {
  const database = openMemoryAppDatabase()
  const inbox = new InboxReconciliationDao(database, { now: () => 0 })
  const namespace = await new ConversationSyncDao(database).databaseNamespace(accountId)
  const window = (run: string, ...peers: number[]): RecoveredWindow => ({
    accountId,
    chats: peers.map((n) => ({ chat: emptyChat(accountId, peer(n)) })),
    checkpoint: { run, namespace, pendingPreviewPeers: peers },
  })
  return { database, inbox, window }
}

const always = () => true

it('a page of the inbox is stored with its checkpoint, but without conversations that the user has just cleared', async () => {
  const { database, inbox, window } = await open()
  expect(await inbox.state(accountId)).toEqual({})
  await queueCommand(database, { action: 'clear' })
  await database.run('UPDATE chat_pending_command SET peer_id=?', [peer(2)])
  await inbox.begin(accountId, window('run').checkpoint, always)
  const stored = await inbox.storeWindow(window('run', 1, 2), always)
  expect(stored.map(({ peerId }) => peerId)).toEqual([peer(1)])
  expect(await inbox.state(accountId)).toEqual(window('run', 1, 2).checkpoint)
})

it.each<[name: string, run: string, namespace: string | null, questions: number]>([
  ['belongs to an earlier run', 'earlier', null, 9],
  ['belongs to another database', 'run', 'old', 9],
  ['is not wanted any more', 'run', null, 3],
])('nothing of a page is stored if it %s', async (_, run, namespace, questions) => {
  const { inbox, window } = await open()
  const first = window('run').checkpoint
  await inbox.begin(accountId, first, always)
  const { checkpoint, ...rest } = window(run, 1)
  let left = questions
  const storing = inbox.storeWindow(
    { ...rest, checkpoint: { ...checkpoint, namespace: namespace ?? checkpoint.namespace } },
    () => left-- > 0,
  )
  await expect(storing).rejects.toThrow(ObsoleteWorkException)
  expect([await inbox.state(accountId), await inbox.projectionVersions(accountId)]).toEqual([
    first,
    new Map(),
  ])
})

it('returns the versions of some or all chats', async () => {
  const { database, inbox } = await open()
  for (let n = 1; n <= 31; n++) await storeChat(database, { peer_id: peer(n), projection_version: n })
  const some = await inbox.projectionVersions(accountId, [peer(4), peer(99)])
  expect([...some]).toEqual([[peer(4), 4]])
  expect((await inbox.projectionVersions(accountId)).size).toBe(31)
  expect((await inbox.projectionVersions(accountId, [])).size).toBe(0)
  await expect(inbox.projectionVersions(accountId, Array(31).fill(peer(1)))).rejects.toThrow('Unbounded')
})

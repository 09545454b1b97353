import {
  type InboxCheckpoint,
  InboxReconciliationStore,
  type RecoveredWindow,
} from '@/application/chat/catching_up/inbox_reconciliation_store'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { type JsonRecord, record } from '@/core/json/json_reader'
import type { Chat } from '@/domain/chat/chats/chat'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationSyncDao } from '../history/conversation_sync_dao'
import { mergeRecoveredChats } from './chat_work'

const checkpointKey = 'inbox.state.v1'
const mostVersions = 30

export class InboxReconciliationDao extends InboxReconciliationStore {
  private readonly records: AccountRecords

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
  ) {
    super()
    this.records = new AccountRecords(database)
  }

  async state(accountId: string): Promise<JsonRecord> {
    return (await this.records.get(accountId, checkpointKey, record)) ?? {}
  }

  begin(accountId: string, checkpoint: InboxCheckpoint, isCurrent: () => boolean): Promise<void> {
    const still = whileCurrent(isCurrent)
    return this.database.transaction(() => still(this.records.put(accountId, checkpointKey, checkpoint)))
  }

  storeWindow({ accountId, chats, checkpoint }: RecoveredWindow, isCurrent: () => boolean): Promise<Chat[]> {
    const still = whileCurrent(isCurrent)
    return this.database.transaction(async () => {
      await still(this.refuseReplaced(accountId, checkpoint))
      const held = await still(new ChatControlDao(this.database).unresolvedControlPeers(accountId))
      const wanted = chats.filter(({ chat }) => !held.has(chat.peerId))
      const now = this.time.now()
      const merged = await still(this.database.perform(mergeRecoveredChats, { input: wanted, now }))
      await still(this.records.put(accountId, checkpointKey, checkpoint))
      return merged
    })
  }

  async projectionVersions(
    accountId: string,
    peerIds?: readonly string[],
  ): Promise<ReadonlyMap<string, number>> {
    if (peerIds && peerIds.length > mostVersions) throw new RangeError('Unbounded projection snapshot')
    const chats = await this.database.all<{ peer_id: string; projection_version: number }>(
      `SELECT peer_id,projection_version FROM chats
       WHERE user_account_id=?1 ${peerIds ? 'AND peer_id IN (SELECT value FROM json_each(?2))' : ''}`,
      peerIds ? [accountId, JSON.stringify(peerIds)] : [accountId],
    )
    return new Map(chats.map(({ peer_id, projection_version }) => [peer_id, projection_version]))
  }

  /** Throws if a later run has replaced this one, or if this one has begun with another database. */
  private async refuseReplaced(accountId: string, { run, namespace }: InboxCheckpoint): Promise<void> {
    const stored = await this.state(accountId)
    const isHere = namespace === (await new ConversationSyncDao(this.database).databaseNamespace(accountId))
    if (stored.run !== run || !isHere) throw new ObsoleteWorkException('Replaced inbox checkpoint')
  }
}

import type { Observable } from 'rxjs'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { type ConversationSyncState, coversHistory } from '@/domain/chat/history/conversation_sync_state'
import type { RecoveryEvidence } from '@/domain/chat/history/history_page'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { databaseNamespaceSettingKey } from '@/domain/settings/user_setting_keys'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationSyncDao, coverageKey } from './conversation_sync_dao'
import { HistoryRequestDao } from './history_request_dao'

const member = (name: string) =>
  `CASE WHEN json_valid(coverage.value) THEN json_extract(coverage.value,'$.${name}') END`

/** Selects the sync states of an account that prove a missing message. States of another database prove nothing. */
const evidenceSql = (account: string) => `
  SELECT coverage.setting_key FROM user_settings coverage
  JOIN user_settings installation ON installation.user_account_id=coverage.user_account_id
    AND installation.setting_key='${databaseNamespaceSettingKey}' AND installation.value=${member('namespace')}
  WHERE coverage.user_account_id=${account} AND ${member('confirmedRecoveryHead')} IS NOT NULL`

/** An SQL condition for queries over `chats`: true for a conversation whose history must be fetched again. */
export const historyRecoveryEvidenceExistsSql = `EXISTS (${evidenceSql('chats.user_account_id')}
  AND coverage.setting_key='${coverageKey('')}' || chats.peer_id)`

/**
 * Remembers that the server has a message which the stored history lacks, until that message was fetched, deleted or
 * skipped. Otherwise a gap in a conversation could be taken for its end.
 */
export class HistoryRecoveryDao {
  private readonly states: ConversationSyncDao
  private readonly requests: HistoryRequestDao
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    this.states = new ConversationSyncDao(database)
    this.requests = new HistoryRequestDao(database)
    this.controls = new ChatControlDao(database)
  }

  /** Called with a message that the server has. Notes it if it is missing here, unless a newer one is noted. */
  async confirmMissingHistoryHead(conversation: Conversation, messageId: string): Promise<void> {
    const namespace = await this.states.databaseNamespace(conversation.accountId)
    const state = await this.states.savedState(conversation, namespace)
    const confirmedRecoveryHead = await this.raise(conversation, state, messageId)
    if (confirmedRecoveryHead === state.confirmedRecoveryHead) return
    await this.states.saveSyncState(conversation, { ...state, confirmedRecoveryHead })
  }

  /** Called after messages have arrived, because the missing message may be among them. */
  async dropSettledEvidence(conversation: Conversation): Promise<void> {
    const namespace = await this.states.databaseNamespace(conversation.accountId)
    const state = await this.states.savedState(conversation, namespace)
    const { confirmedRecoveryHead: head } = state
    if (head === null || (await this.isMissing(conversation, state, head))) return
    await this.states.saveSyncState(conversation, { ...state, confirmedRecoveryHead: null })
  }

  /** Returns the sync state to be saved with a page: with the message that is still missing after it, if any. */
  async retainHistoryRecoveryEvidence(
    conversation: Conversation,
    applied: ConversationSyncState,
    { reachedHead, head }: RecoveryEvidence,
  ): Promise<ConversationSyncState> {
    const { confirmedRecoveryHead: known } = await this.states.savedState(conversation, applied.namespace)
    const isClosed = reachedHead && known !== null && (await this.closes(conversation, applied, known))
    const state = { ...applied, confirmedRecoveryHead: isClosed ? null : known }
    return { ...state, confirmedRecoveryHead: await this.raise(conversation, state, head) }
  }

  async peersNeedingHistoryRecovery(accountId: string, peerIds: readonly string[]): Promise<Set<string>> {
    const rows = await this.database.all<{ setting_key: string }>(
      `${evidenceSql('?1')} AND coverage.setting_key IN (SELECT value FROM json_each(?2))`,
      [accountId, JSON.stringify(peerIds.map(coverageKey))],
    )
    return new Set(rows.map(({ setting_key }) => setting_key.slice(coverageKey('').length)))
  }

  watchHistoryRecoveryNeeded({ accountId, peerId }: Conversation): Observable<boolean> {
    return this.database.watch(['user_settings', 'chats'], async () => {
      const peers = await this.peersNeedingHistoryRecovery(accountId, [peerId])
      return peers.size > 0
    })
  }

  /** Returns the newest stored message that the server knows and that is not timed. */
  async localHistoryHead({ accountId, peerId }: Conversation): Promise<string | null> {
    const newestFrom = (sender: string, receiver: string) => `SELECT * FROM (
      SELECT message_id,server_order_key FROM private_messages
      WHERE user_account_id=?1 AND sender_id=${sender} AND receiver_id=${receiver}
        AND message_id IS NOT NULL AND server_order_key IS NOT NULL AND ttl_seconds IS NULL
      ORDER BY server_order_key DESC LIMIT 1)`
    const newest = await this.database.first<{ message_id: string }>(
      `${newestFrom('?1', '?2')} UNION ALL ${newestFrom('?2', '?1')} ORDER BY server_order_key DESC LIMIT 1`,
      [accountId, peerId],
    )
    return newest?.message_id ?? null
  }

  private async closes(
    conversation: Conversation,
    applied: ConversationSyncState,
    known: string,
  ): Promise<boolean> {
    const request = await this.requests.openRequest(conversation)
    const snapshot = applied.forwardSnapshot ?? request?.expectedHead ?? null
    if (!request || snapshot === null || MessagePosition.compare(snapshot, known) < 0) return false
    return coversHistory(applied, known) || (applied.forwardSnapshot !== null && request.mode === 'jump')
  }

  private async raise(
    conversation: Conversation,
    state: ConversationSyncState,
    head: string | null,
  ): Promise<string | null> {
    const known = state.confirmedRecoveryHead
    if (head === null || MessagePosition.later(known, head) === known) return known
    return (await this.isMissing(conversation, state, head)) ? head : known
  }

  private async isMissing(
    conversation: Conversation,
    state: ConversationSyncState,
    messageId: string,
  ): Promise<boolean> {
    if (coversHistory(state, messageId) || (await this.controls.hidden(conversation, messageId))) return false
    const { accountId, peerId } = conversation
    const stored = await this.database.first(
      `SELECT 1 FROM private_messages WHERE user_account_id=?1 AND message_id=?2 AND ttl_seconds IS NULL
         AND ((sender_id=?1 AND receiver_id=?3) OR (sender_id=?3 AND receiver_id=?1))`,
      [accountId, messageId, peerId],
    )
    return stored === null
  }
}

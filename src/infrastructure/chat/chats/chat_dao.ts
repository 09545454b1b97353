import { type Chat, chatPreviewMarkers, type ListedChat } from '@/domain/chat/chats/chat'
import type { ChatPageCursor } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { ChatRow } from '@/infrastructure/database/tables/chats'
import { historyHidesSql } from '../controls/hidden_messages'
import { historyRecoveryEvidenceExistsSql } from '../history/history_recovery_dao'
import { toChat } from './chat_mapper'

/** Reads chats for the screens, with details that are not stored in their rows. */
export class ChatDao {
  constructor(
    private readonly database: AppDatabase,
    private readonly onDamage?: (reason: unknown) => void,
  ) {}

  async getByUserAndPeer({ accountId, peerId }: Conversation): Promise<Chat | null> {
    const [chat] = await this.read('peer_id=?2', [accountId, peerId])
    return chat ?? null
  }

  /** Returns the chats in no particular order. */
  getByPeerIds(accountId: string, peerIds: Iterable<string>): Promise<Chat[]> {
    const ids = JSON.stringify([...peerIds])
    return this.read('peer_id IN (SELECT value FROM json_each(?2))', [accountId, ids])
  }

  /** Returns the chats with these row ids, in no particular order. Deleted ones are missing. */
  getInRows(accountId: string, rows: ReadonlySet<number>): Promise<ListedChat[]> {
    // `NOT INDEXED`, because otherwise SQLite would use an index, and read all chats of the account.
    return this.read(
      'rowid IN (SELECT value FROM json_each(?2))',
      [accountId, JSON.stringify([...rows])],
      'chats NOT INDEXED',
    )
  }

  /** Returns up to 30 chats, the newest first, but those with a pending delivery before all others. */
  async getPageForUser(accountId: string, after: ChatPageCursor | null = null): Promise<ListedChat[]> {
    const order =
      'ORDER BY has_pending_delivery DESC,last_message_time_millis DESC,head_order_key DESC,peer_id LIMIT 30'
    if (!after) return this.read(`TRUE ${order}`, [accountId])
    const last = await this.database.first<Pick<ChatRow, 'head_order_key'>>(
      'SELECT head_order_key FROM chats WHERE user_account_id=? AND peer_id=?',
      [accountId, after.peerId],
    )
    // The first condition leads SQLite to the right place in the index. Of the chats with the same time, those without
    // a `head_order_key` come last.
    return this.read(
      `(has_pending_delivery,last_message_time_millis)<=(?2,?3)
       AND (has_pending_delivery<?2 OR last_message_time_millis<?3
         OR COALESCE(head_order_key,x'')<?4 OR (COALESCE(head_order_key,x'')=?4 AND peer_id>?5)) ${order}`,
      [
        accountId,
        after.hasPendingDelivery,
        after.lastMessageTime,
        last?.head_order_key ?? new Uint8Array(),
        after.peerId,
      ],
    )
  }

  async deleteChat({ accountId, peerId }: Conversation): Promise<void> {
    await this.database.run('DELETE FROM chats WHERE user_account_id=? AND peer_id=?', [accountId, peerId])
  }

  private async read(
    condition: string,
    values: Parameters<AppDatabase['all']>[1],
    table = 'chats',
  ): Promise<ListedChat[]> {
    const rows = await this.database.all<
      ChatRow & { row: number; is_cleared: 0 | 1; is_message_missing: 0 | 1 }
    >(
      `SELECT rowid AS row,*,${isClearedSql} AS is_cleared,${historyRecoveryEvidenceExistsSql} AS is_message_missing
       FROM ${table} WHERE user_account_id=?1 AND ${condition}`,
      values,
    )
    return rows.map((row) => {
      const chat = toChat(row, this.onDamage)
      return {
        ...chat,
        row: row.row,
        lastMessage: row.is_cleared ? chatPreviewMarkers.historyCleared : chat.lastMessage,
        historyRecoveryNeeded: row.is_message_missing === 1,
      }
    })
  }
}

/** True for a chat that is empty because it was cleared up to its newest message. */
const isClearedSql = `(last_message='' AND last_message_id IS NULL AND type_local_id IS NULL
  AND ${historyHidesSql({ account: 'chats.user_account_id', peer: 'chats.peer_id', orderKey: 'chats.head_order_key' })})`

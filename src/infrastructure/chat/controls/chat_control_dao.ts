import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { hiddenMessageSql } from './hidden_messages'
import {
  heldBack,
  isClearing,
  isEdit,
  isTimedEdit,
  messageOfCommand,
  stagedTimedEdit,
} from './stored_command'

/** Remembers what was deleted or cleared, so that it stays hidden here even if the server sends it again. */
export class ChatControlDao {
  constructor(private readonly database: AppDatabase) {}

  async hidden(
    { accountId, peerId }: Conversation,
    messageId: string | null,
    { timed = false }: { timed?: boolean } = {},
  ): Promise<boolean> {
    if (messageId === null) return false
    const condition = hiddenMessageSql({
      account: 'scope.account',
      peer: 'scope.peer',
      messageId: 'scope.id',
      orderKey: 'scope.order_key',
      timed: timed ? '1' : undefined,
    })
    return this.isTrue(
      `SELECT 1 FROM (SELECT ? AS account, ? AS peer, ? AS id, ? AS order_key) scope WHERE ${condition}`,
      [accountId, peerId, messageId, MessagePosition.keyOrNull(messageId)],
    )
  }

  /** Returns the position up to which the conversation was cleared, as hexadecimal digits; empty if it never was. */
  async clearedThrough({ accountId, peerId }: Conversation): Promise<string> {
    const cleared = await this.database.first<{ position: string }>(
      'SELECT hex(order_key) AS position FROM chat_local_clear WHERE account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    return cleared?.position ?? ''
  }

  /**
   * Hides the message even if it comes again; with `timedOnly`, only if it is a timed one. Drops its delivery receipt
   * and its edits, except edits that are held back until the server has answered the deletion.
   */
  async markDeleted(
    { accountId, peerId }: Conversation,
    messageId: string,
    { timedOnly = false }: { timedOnly?: boolean } = {},
  ): Promise<void> {
    await this.database.run(
      `INSERT INTO chat_local_message_delete(account_id,peer_id,message_id,order_key,deleted) VALUES(?,?,?,?,?)
       ON CONFLICT(account_id,peer_id,message_id) DO UPDATE SET deleted=excluded.deleted
       WHERE chat_local_message_delete.deleted=3 AND excluded.deleted=1`,
      [accountId, peerId, messageId, MessagePosition.keyOrNull(messageId), timedOnly ? 3 : 1],
    )
    await this.database.run(
      `DELETE FROM chat_pending_command
       WHERE account_id=?1 AND peer_id=?2 AND error IS NOT '${heldBack}'
         AND ${isEdit} AND ${messageOfCommand}=?3 AND (?5=0 OR error=?4 OR ${isTimedEdit})`,
      [accountId, peerId, messageId, stagedTimedEdit, timedOnly],
    )
    await this.database.run(
      'DELETE FROM chat_delivery_outbox WHERE account_id=? AND peer_id=? AND message_id=? AND range_start=char(0)',
      [accountId, peerId, messageId],
    )
  }

  /**
   * Makes screens read the message again, because hiding or showing it does not change its row. Returns false if the
   * row is gone.
   */
  async tellHidden(accountId: string, messageId: string): Promise<boolean> {
    const { changes } = await this.database.run(
      'UPDATE private_messages SET message_id=message_id WHERE user_account_id=? AND message_id=?',
      [accountId, messageId],
    )
    return changes > 0
  }

  /**
   * Whether the server still has to clear the conversation. Until it has, it may send messages that were cleared here.
   */
  hasUnresolvedControl({ accountId, peerId }: Conversation): Promise<boolean> {
    return this.isTrue(
      `SELECT 1 FROM chat_pending_command WHERE account_id=? AND peer_id=? AND error IS NULL AND ${isClearing} LIMIT 1`,
      [accountId, peerId],
    )
  }

  /** Returns the peers of all conversations for which `hasUnresolvedControl` is true. */
  async unresolvedControlPeers(accountId: string): Promise<Set<string>> {
    const commands = await this.database.all<{ peer_id: string }>(
      `SELECT peer_id FROM chat_pending_command WHERE account_id=? AND error IS NULL AND ${isClearing}`,
      [accountId],
    )
    return new Set(commands.map(({ peer_id }) => peer_id))
  }

  async refuseUnresolvedControl(conversation: Conversation): Promise<void> {
    if (await this.hasUnresolvedControl(conversation)) {
      throw new ObsoleteWorkException('Pending conversation control')
    }
  }

  private async isTrue(sql: string, values: Parameters<AppDatabase['first']>[1]): Promise<boolean> {
    return (await this.database.first(sql, values)) !== null
  }
}

import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/** Remembers the newest message of a conversation that was ever stored here, even if it was deleted since. */
export class ConversationHeadDao {
  constructor(private readonly database: AppDatabase) {}

  /** Does nothing if a newer message is noted already, or if the id is not valid. */
  async noteHead({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    const orderKey = MessagePosition.keyOrNull(messageId)
    if (!orderKey) return
    await this.database.run(
      `INSERT INTO chat_control_head(account_id,peer_id,message_id,order_key) VALUES(?,?,?,?)
       ON CONFLICT(account_id,peer_id) DO UPDATE SET message_id=excluded.message_id,order_key=excluded.order_key
       WHERE excluded.order_key>chat_control_head.order_key`,
      [accountId, peerId, messageId, orderKey],
    )
  }

  /** Returns the newest message that is noted, stored, or known from the server's list of conversations. */
  async latestKnownMessageId({ accountId, peerId }: Conversation): Promise<string | null> {
    const newestFrom = (sender: string, receiver: string) => `
      SELECT message_id,server_order_key FROM (
        SELECT message_id,server_order_key FROM private_messages
        WHERE user_account_id=?1 AND sender_id=${sender} AND receiver_id=${receiver}
          AND message_id IS NOT NULL AND server_order_key IS NOT NULL
        ORDER BY server_order_key DESC LIMIT 1)`
    const known = await this.database.first<{
      noted: string | null
      stored: string | null
      projected: string | null
    }>(
      `SELECT
         (SELECT message_id FROM chat_control_head WHERE account_id=?1 AND peer_id=?2) AS noted,
         (SELECT message_id FROM (${newestFrom('?1', '?2')} UNION ALL ${newestFrom('?2', '?1')})
           ORDER BY server_order_key DESC LIMIT 1) AS stored,
         (SELECT COALESCE(head_message_id,last_message_id) FROM chats
           WHERE user_account_id=?1 AND peer_id=?2) AS projected`,
      [accountId, peerId],
    )
    if (!known) return null
    return MessagePosition.later(MessagePosition.later(known.noted, known.projected), known.stored)
  }
}

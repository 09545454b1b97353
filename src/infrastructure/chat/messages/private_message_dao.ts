import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type {
  PrivateMessageChanges,
  PrivateMessageRow,
} from '@/infrastructure/database/tables/private_messages'

/** Reads and changes single messages. `MessagePageDao` reads pages of them. */
export class PrivateMessageDao {
  constructor(private readonly database: AppDatabase) {}

  findByLocalId(localId: number): Promise<PrivateMessageRow | null> {
    return this.database.first('SELECT * FROM private_messages WHERE id=?', [localId])
  }

  findByMessageId(accountId: string, messageId: string | null): Promise<PrivateMessageRow | null> {
    return this.database.first('SELECT * FROM private_messages WHERE user_account_id=? AND message_id=?', [
      accountId,
      messageId,
    ])
  }

  async change(message: PrivateMessageRow, changes: PrivateMessageChanges): Promise<PrivateMessageRow> {
    if (Object.keys(changes).length === 0) return message
    const changed = await this.database.update('private_messages', { id: message.id }, changes)
    if (!changed) throw new Error('The message to change is not stored')
    return changed
  }

  updateValue(localId: number, value: string): Promise<PrivateMessageRow | null> {
    return this.database.first('UPDATE private_messages SET value=? WHERE id=? RETURNING *', [value, localId])
  }

  /**
   * Deletes up to 1000 messages, so that other queries do not wait long. Returns how many: if 1000, there may be more.
   */
  async deleteMessagesBeforeForChat(
    { accountId, peerId }: Conversation,
    sentBefore: number,
  ): Promise<number> {
    const { changes } = await this.database.run(
      `DELETE FROM private_messages WHERE id IN (
         SELECT id FROM private_messages WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND sent_at<?3
         UNION ALL
         SELECT id FROM private_messages WHERE user_account_id=?1 AND sender_id=?2 AND receiver_id=?1 AND sent_at<?3
         LIMIT 1000)`,
      [accountId, peerId, sentBefore],
    )
    return changes
  }
}

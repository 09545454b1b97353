import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type {
  NewPrivateMessage,
  PrivateMessageChanges,
  PrivateMessageRow,
} from '@/infrastructure/database/tables/private_messages'

const receivedColumns = [
  'revision',
  'edited_at',
  'server_order_key',
  'user_account_id',
  'message_id',
  'workspace_id',
  'sender_id',
  'receiver_id',
  'type',
  'value',
  'sent_at',
  'ttl_seconds',
  'expires_at',
  'status',
  'seen_at',
  'reply_stub',
] as const satisfies readonly (keyof NewPrivateMessage)[]

const insertIfAbsentSql = `
  INSERT INTO private_messages(${receivedColumns.join()}) VALUES(${receivedColumns.map(() => '?').join()})
  ON CONFLICT(user_account_id,message_id) DO NOTHING RETURNING *`

/** The rows of messages, one by one. Pages of them come from `MessagePageDao`. */
export class PrivateMessageDao {
  constructor(private readonly database: AppDatabase) {}

  findByLocalId(localId: number): Promise<PrivateMessageRow | null> {
    return this.database.first('SELECT * FROM private_messages WHERE id=?', [localId])
  }

  async findByMessageId(accountId: string, messageId: string | null): Promise<PrivateMessageRow | null> {
    if (messageId === null) return null
    return this.database.first('SELECT * FROM private_messages WHERE user_account_id=? AND message_id=?', [
      accountId,
      messageId,
    ])
  }

  async insertMessage(message: NewPrivateMessage): Promise<PrivateMessageRow> {
    return this.database.query
      .insertInto('private_messages')
      .values(message)
      .returningAll()
      .executeTakeFirstOrThrow()
  }

  /** For what the server sends: null when the account has a message with that id. */
  insertIfAbsent(message: NewPrivateMessage): Promise<PrivateMessageRow | null> {
    return this.database.first(
      insertIfAbsentSql,
      receivedColumns.map((column) => message[column] ?? null),
    )
  }

  async change(message: PrivateMessageRow, changes: PrivateMessageChanges): Promise<PrivateMessageRow> {
    if (Object.keys(changes).length === 0) return message
    return this.database.query
      .updateTable('private_messages')
      .set(changes)
      .where('id', '=', message.id)
      .returningAll()
      .executeTakeFirstOrThrow()
  }

  updateValue(localId: number, value: string): Promise<PrivateMessageRow | null> {
    return this.database.first('UPDATE private_messages SET value=? WHERE id=? RETURNING *', [value, localId])
  }

  /** Up to 1000 at a time, so that nobody waits long; answers how many there were. */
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

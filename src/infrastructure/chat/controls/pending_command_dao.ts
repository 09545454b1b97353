import { orNull, parseJson } from '@/core/json/json_reader'
import type { DeleteCommand } from '@/domain/chat/chats/chat_command'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { SqlParameter } from '@/platform/database/connection'
import { coverageKey } from '../history/conversation_sync_dao'
import { ChatControlDao } from './chat_control_dao'
import {
  heldBack,
  isDeletion,
  isEdit,
  messageOfCommand,
  readStoredCommand,
  type StoredCommand,
} from './stored_command'

/** Stores the user's changes that the server has not confirmed, with the details that are needed to undo them here. */
export class PendingCommandDao {
  constructor(private readonly database: AppDatabase) {}

  /** Returns the commands that still have to be sent, the oldest first. */
  async pending(accountId: string): Promise<{ requestId: string; body: string }[]> {
    return this.database.all(
      `SELECT request_id AS requestId,body FROM chat_pending_command
       WHERE account_id=? AND error IS NULL ORDER BY rowid`,
      [accountId],
    )
  }

  /** Runs a statement that returns the `body` of commands. Leaves out those that cannot be read. */
  async read(statement: string, values: readonly SqlParameter[]): Promise<StoredCommand[]> {
    const rows = await this.database.all<{ body: string }>(statement, values)
    return rows.flatMap(({ body }) => parseJson(body, orNull(readStoredCommand)) ?? [])
  }

  async queue(accountId: string, command: StoredCommand): Promise<void> {
    await this.database.insert('chat_pending_command', {
      account_id: accountId,
      request_id: command.requestId,
      peer_id: command.peerUserId,
      body: JSON.stringify(command),
      message_key: 'messageId' in command ? MessagePosition.key(command.messageId) : null,
    })
  }

  /** Returns null if the command does not exist or cannot be read. */
  async find(accountId: string, requestId: string): Promise<StoredCommand | null> {
    const [command] = await this.read(
      'SELECT body FROM chat_pending_command WHERE account_id=? AND request_id=?',
      [accountId, requestId],
    )
    return command ?? null
  }

  async remove(accountId: string, requestId: string): Promise<void> {
    await this.database.run('DELETE FROM chat_pending_command WHERE account_id=? AND request_id=?', [
      accountId,
      requestId,
    ])
  }

  /** Keeps the command with the reason, but stops sending it. Returns null if it was not waiting, or cannot be read. */
  async hold(accountId: string, requestId: string, reason: string): Promise<StoredCommand | null> {
    const [held] = await this.read(
      `UPDATE chat_pending_command SET error=?
       WHERE account_id=? AND request_id=? AND error IS NULL RETURNING body`,
      [reason, accountId, requestId],
    )
    return held ?? null
  }

  async replace(accountId: string, command: StoredCommand): Promise<void> {
    const row = { account_id: accountId, request_id: command.requestId }
    await this.database.update('chat_pending_command', row, { body: JSON.stringify(command) })
  }

  /** Also holds back pending edits of the message. They are sent if the server refuses to delete it. */
  async queueDeletion(accountId: string, command: DeleteCommand): Promise<void> {
    await this.database.run(
      `UPDATE chat_pending_command SET error=?4
       WHERE account_id=?1 AND peer_id=?2 AND error IS NULL AND ${messageOfCommand}=?3 AND ${isEdit}`,
      [accountId, command.peerUserId, command.messageId, heldBack],
    )
    await this.queue(accountId, command)
  }

  /** Drops the pending deletion of a message that the server has deleted, and the edits that were held back for it. */
  async settleDeletion({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=?1 AND peer_id=?2 AND ${messageOfCommand}=?3
         AND (error=?4 OR (error IS NULL AND ${isDeletion}))`,
      [accountId, peerId, messageId, heldBack],
    )
  }

  async undoDeletion({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.database.run(
      'DELETE FROM chat_local_message_delete WHERE account_id=? AND peer_id=? AND message_id=? AND deleted=1',
      [accountId, peerId, messageId],
    )
    await this.database.run(
      `UPDATE chat_pending_command SET error=NULL
       WHERE account_id=? AND peer_id=? AND ${messageOfCommand}=? AND error=?`,
      [accountId, peerId, messageId, heldBack],
    )
    // If the message is not stored any more, for example because it was cleared since, it can come back only from the
    // server, so the history has to be fetched again.
    const isHere = await new ChatControlDao(this.database).tellHidden(accountId, messageId)
    if (!isHere) await new AccountRecords(this.database).delete(accountId, coverageKey(peerId))
  }
}

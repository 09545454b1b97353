import { integer, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { ChatCommand, EditCommand } from '@/domain/chat/chats/chat_command'
import type { QueueEditOutcome } from '@/domain/chat/chats/chat_mutation_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { coverageKey } from '../history/conversation_sync_dao'
import { ChatControlDao } from './chat_control_dao'

/** An edit, with what the message was before. */
const readEdit = object((field) => ({
  messageId: field('messageId', text),
  expectedRevision: field('expectedRevision', integer),
  previousValue: field('previousValue', text),
  previousEditedAt: field('previousEditedAt', integer, null),
}))

const readDeletion = object((field) => ({
  action: field('action', text),
  messageId: field('messageId', text),
}))

/** Up to where the conversation was cleared with the command, and, as hexadecimal digits, up to where before it. */
const readClearing = object((field) => ({
  clearedThrough: field('clearedThrough', text),
  clearedBefore: field('clearedBefore', text),
}))

/** The user's changes that the server has not answered, each stored with what it has changed here. */
export class PendingCommandDao {
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    this.controls = new ChatControlDao(database)
  }

  /** In the order in which they were made. */
  async pending(accountId: string): Promise<{ requestId: string; body: string }[]> {
    return this.database.all(
      `SELECT request_id AS requestId,body FROM chat_pending_command
       WHERE account_id=? AND error IS NULL ORDER BY rowid`,
      [accountId],
    )
  }

  async queue({ accountId, peerId }: Conversation, command: ChatCommand, undo: object = {}): Promise<void> {
    await this.database.insert('chat_pending_command', {
      account_id: accountId,
      request_id: command.requestId,
      peer_id: peerId,
      body: JSON.stringify({ ...command, ...undo }),
      message_key: 'messageId' in command ? MessagePosition.key(command.messageId) : null,
    })
  }

  /**
   * The new text counts at once on this device. The revision stays until the server confirms it. Part of the caller's
   * transaction.
   */
  async queueEdit(
    message: PrivateMessage,
    command: EditCommand,
    editedAt: number,
  ): Promise<QueueEditOutcome> {
    const { userAccountId: accountId, receiverId: peerId, revision } = message
    const { messageId, value } = command
    if (await this.controls.hidden({ accountId, peerId }, messageId)) return 'notEditable'
    const earlier = await this.database.first(
      `SELECT 1 FROM chat_pending_command
       WHERE account_id=? AND peer_id=? AND error IS NULL AND json_extract(body,'$.messageId')=?`,
      [accountId, peerId, messageId],
    )
    if (earlier) return 'changePending'
    const { changes } = await this.database.run(
      `UPDATE private_messages SET value=?4,edited_at=?5
       WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id=?3 AND revision=?6
         AND (expires_at IS NULL OR expires_at>?5)`,
      [accountId, peerId, messageId, value, editedAt, revision],
    )
    if (changes === 0) return 'notEditable'
    await this.queue({ accountId, peerId }, command, {
      previousValue: payloadToJsonText(message.payload),
      previousEditedAt: message.editedAt,
      localEditedAt: editedAt,
    })
    return 'queued'
  }

  /** The server has deleted the message: it can refuse that no more. */
  async settleDeletion({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=? AND peer_id=? AND error IS NULL
         AND json_extract(body,'$.action')='delete' AND json_extract(body,'$.messageId')=?`,
      [accountId, peerId, messageId],
    )
  }

  async settle(accountId: string, requestId: string): Promise<void> {
    await this.database.run('DELETE FROM chat_pending_command WHERE account_id=? AND request_id=?', [
      accountId,
      requestId,
    ])
  }

  /**
   * It stays, with the reason, and is not sent again; what it has changed is undone. Answers in whose conversation.
   * Part of the caller's transaction.
   */
  async reject(accountId: string, requestId: string, code: string, now: number): Promise<string | null> {
    const command = await this.database.first<{ peerId: string; body: string }>(
      `UPDATE chat_pending_command SET error=? WHERE account_id=? AND request_id=? AND error IS NULL
       RETURNING peer_id AS peerId,body`,
      [code, accountId, requestId],
    )
    if (!command) return null
    const { peerId, body } = command
    const edit = parseJson(body, orNull(readEdit))
    const deletion = parseJson(body, orNull(readDeletion))
    const clearing = parseJson(body, orNull(readClearing))
    if (edit) {
      // Unless it was edited elsewhere since.
      await this.database.run(
        `UPDATE private_messages SET value=?,edited_at=?
         WHERE user_account_id=? AND message_id=? AND revision=? AND (expires_at IS NULL OR expires_at>?)`,
        [edit.previousValue, edit.previousEditedAt, accountId, edit.messageId, edit.expectedRevision, now],
      )
    } else if (deletion?.action === 'delete') {
      await this.database.run(
        'DELETE FROM chat_local_message_delete WHERE account_id=? AND peer_id=? AND message_id=? AND deleted=1',
        [accountId, peerId, deletion.messageId],
      )
      // One that was cleared since comes back with the history, if at all.
      const isHere = await this.controls.tellHidden(accountId, deletion.messageId)
      if (!isHere) await new AccountRecords(this.database).delete(accountId, coverageKey(peerId))
    } else if (clearing) await this.undoClearing({ accountId, peerId }, clearing)
    return peerId
  }

  /** What was there comes back with the history, unless the conversation was cleared again since. */
  private async undoClearing(
    { accountId, peerId }: Conversation,
    { clearedBefore, clearedThrough }: ReturnType<typeof readClearing>,
  ): Promise<void> {
    const values = [accountId, peerId, MessagePosition.key(clearedThrough), clearedBefore]
    // The next clearing, should it be refused too, goes back to where this one began.
    const { changes } = await this.database.run(
      `UPDATE chat_pending_command SET body=json_set(body,'$.clearedBefore',?4)
       WHERE account_id=?1 AND peer_id=?2 AND error IS NULL AND json_extract(body,'$.clearedBefore')=hex(?3)`,
      values,
    )
    if (changes > 0) return
    await this.database.run(
      'UPDATE chat_local_clear SET order_key=unhex(?4) WHERE account_id=?1 AND peer_id=?2 AND order_key=?3',
      values,
    )
  }
}

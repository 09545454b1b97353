import { integer, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { ConversationChange } from '@/domain/chat/chats/chat_change'
import type { ChatCommand, EditCommand } from '@/domain/chat/chats/chat_command'
import type { NewestMessages } from '@/domain/chat/chats/chat_command_repository'
import { explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import type { QueueEditOutcome } from '@/domain/chat/chats/chat_mutation_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { refusedTextKeyPrefix, takenBackKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { coverageKey } from '../history/conversation_sync_dao'
import { ChatControlDao, heldBack } from './chat_control_dao'

/**
 * `chat_pending_command.error` of a clearing while its user has to decide about what was written since. Nothing waits
 * for it.
 */
const undecided = 'undecided'

const ofMessage = "json_extract(body,'$.messageId')"
const isEdit = "json_extract(body,'$.action')='edit'"

/** An edit, with what the message was before. */
const readEdit = object((field) => ({
  messageId: field('messageId', text),
  expectedRevision: field('expectedRevision', integer),
  value: field('value', text),
  localId: field('localId', integer, null),
  previousValue: field('previousValue', text),
  previousEditedAt: field('previousEditedAt', integer, null),
}))

const readDeletion = object((field) => ({
  action: field('action', text),
  messageId: field('messageId', text),
}))

/**
 * Up to where the conversation was cleared with the command, if there was anything, and, as hexadecimal digits, up to
 * where before it.
 */
const readClearing = object((field) => ({
  action: field('action', text),
  scope: field('scope', text),
  clearedThrough: field('clearedThrough', text, null),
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
   * Something was written since the conversation was cleared: the command waits for its user. `newest` are the newest
   * messages that the server has. False when the command can go.
   */
  async postponeOvertaken(
    conversation: Conversation,
    requestId: string,
    { incoming, own }: NewestMessages,
  ): Promise<boolean> {
    const { accountId, peerId } = conversation
    const command = await this.database.first<{ body: string }>(
      'SELECT body FROM chat_pending_command WHERE account_id=? AND request_id=?',
      [accountId, requestId],
    )
    // It has been done meanwhile.
    if (!command) return true
    const clearedThrough = parseJson(command.body, orNull(readClearing))?.clearedThrough ?? null
    const isOwnNews = own !== null && !(await this.isTakenBack(conversation, own))
    const { changes } = await this.database.run(
      `UPDATE chat_pending_command SET error='${undecided}' WHERE account_id=?1 AND request_id=?3 AND error IS NULL
         AND (?4>?5 OR EXISTS (SELECT 1 FROM private_messages
           WHERE user_account_id=?1 AND sender_id=?2 AND receiver_id=?1 AND message_id IS NOT NULL
             AND server_order_key>?5))`,
      [
        accountId,
        peerId,
        requestId,
        MessagePosition.keyOrNull(isOwnNews ? MessagePosition.later(incoming, own) : incoming),
        MessagePosition.keyOrNull(clearedThrough) ?? new Uint8Array(),
      ],
    )
    return changes > 0
  }

  /** Whether the user's newest message may be one that was cleared here before the server had confirmed it. */
  private async isTakenBack(conversation: Conversation, messageId: string): Promise<boolean> {
    if (await this.controls.hidden(conversation, messageId)) return true
    const unconfirmed = await this.database.first(
      'SELECT 1 FROM user_settings WHERE user_account_id=? AND value=? AND instr(setting_key,?)=1 LIMIT 1',
      [conversation.accountId, conversation.peerId, takenBackKeyPrefix],
    )
    return unconfirmed !== null
  }

  /**
   * The server has cleared the conversation: with a command whose answer was lost, or for another device. What was wanted
   * here is done with that, and asked for again it could take newer messages along. Nor has anybody to decide about
   * messages that went there.
   */
  async settleCleared(
    { accountId, peerId }: Conversation,
    { action, boundary }: Pick<ConversationChange, 'action' | 'boundary'>,
  ): Promise<void> {
    const commands = await this.database.all<{ requestId: string; body: string; error: string | null }>(
      `SELECT request_id AS requestId,body,error FROM chat_pending_command
       WHERE account_id=? AND peer_id=? AND (error IS NULL OR error='${undecided}')`,
      [accountId, peerId],
    )
    for (const { requestId, body, error } of commands) {
      const wanted = parseJson(body, orNull(readClearing))
      if (!wanted?.clearedThrough) continue
      const further = MessagePosition.compare(boundary, wanted.clearedThrough)
      // One that was deleted may still be there for the peer.
      const isDone = wanted.action === action && (action === 'clear' || wanted.scope === 'me') && further >= 0
      if (isDone || (error === undecided && further > 0)) await this.settle(accountId, requestId)
    }
  }

  /** The clearing that waits for its user. */
  async undecided({ accountId, peerId }: Conversation): Promise<string | null> {
    const command = await this.database.first<{ body: string }>(
      `SELECT body FROM chat_pending_command WHERE account_id=? AND peer_id=? AND error='${undecided}'
       ORDER BY rowid DESC LIMIT 1`,
      [accountId, peerId],
    )
    return command?.body ?? null
  }

  /**
   * The user has decided, or cleared the conversation once more. Answers up to where it had been cleared before, as
   * hexadecimal digits.
   */
  async dropUndecided({ accountId, peerId }: Conversation): Promise<string | null> {
    const [first] = await this.database.all<{ body: string }>(
      `DELETE FROM chat_pending_command WHERE account_id=? AND peer_id=? AND error='${undecided}' RETURNING body`,
      [accountId, peerId],
    )
    return first ? parseJson(first.body, readClearing).clearedBefore : null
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
    const { changes } = await this.database.run(
      `UPDATE private_messages SET value=?4,edited_at=?5
       WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id=?3 AND revision=?6
         AND (expires_at IS NULL OR expires_at>?5)`,
      [accountId, peerId, messageId, value, editedAt, revision],
    )
    if (changes === 0) return 'notEditable'
    // An earlier edit that was refused has become this one.
    await new AccountRecords(this.database).delete(accountId, refusedTextKeyPrefix(peerId) + message.id)
    await this.database.run(
      `DELETE FROM chat_pending_command
       WHERE account_id=?1 AND peer_id=?2 AND error IS NOT NULL AND ${ofMessage}=?3 AND ${isEdit}`,
      [accountId, peerId, messageId],
    )
    await this.queue({ accountId, peerId }, command, {
      localId: message.id,
      previousValue: payloadToJsonText(message.payload),
      previousEditedAt: message.editedAt,
      localEditedAt: editedAt,
    })
    return 'queued'
  }

  /** The message is about to be deleted: its edits go no more, unless the server refuses the deletion. */
  async holdBackEdits({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.database.run(
      `UPDATE chat_pending_command SET error=?4
       WHERE account_id=?1 AND peer_id=?2 AND error IS NULL AND ${ofMessage}=?3 AND ${isEdit}`,
      [accountId, peerId, messageId, heldBack],
    )
  }

  /** The server has deleted the message: it can refuse that no more. */
  async settleDeletion({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=?1 AND peer_id=?2 AND ${ofMessage}=?3
         AND (error=?4 OR (error IS NULL AND json_extract(body,'$.action')='delete'))`,
      [accountId, peerId, messageId, heldBack],
    )
  }

  async settle(accountId: string, requestId: string): Promise<void> {
    const command = await this.database.first<{ peerId: string; body: string }>(
      `DELETE FROM chat_pending_command WHERE account_id=? AND request_id=?
       RETURNING peer_id AS peerId,body`,
      [accountId, requestId],
    )
    if (!command) return
    const { peerId, body } = command
    const edit = parseJson(body, orNull(readEdit))
    const deletion = parseJson(body, orNull(readDeletion))
    if (deletion?.action === 'delete') await this.settleDeletion({ accountId, peerId }, deletion.messageId)
    // It went further than any before it.
    else if (parseJson(body, orNull(readClearing))) await this.dropUndecided({ accountId, peerId })
    // The server may not have told what it has made of the message: the next edit goes on from there all the same.
    else if (edit)
      await this.database.run(
        `UPDATE chat_pending_command SET body=json_set(body,'$.expectedRevision',?4+1)
         WHERE account_id=?1 AND peer_id=?2 AND error IS NULL AND ${ofMessage}=?3
           AND json_extract(body,'$.expectedRevision')=?4`,
        [accountId, peerId, edit.messageId, edit.expectedRevision],
      )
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
    if (edit) await this.undoEdit({ accountId, peerId }, edit, code, now)
    else if (deletion?.action === 'delete') {
      await this.database.run(
        'DELETE FROM chat_local_message_delete WHERE account_id=? AND peer_id=? AND message_id=? AND deleted=1',
        [accountId, peerId, deletion.messageId],
      )
      await this.database.run(
        `UPDATE chat_pending_command SET error=NULL
         WHERE account_id=? AND peer_id=? AND ${ofMessage}=? AND error=?`,
        [accountId, peerId, deletion.messageId, heldBack],
      )
      // One that was cleared since comes back with the history, if at all.
      const isHere = await this.controls.tellHidden(accountId, deletion.messageId)
      if (!isHere) await new AccountRecords(this.database).delete(accountId, coverageKey(peerId))
    } else if (clearing?.clearedThrough) {
      await this.undoClearing({ accountId, peerId }, clearing.clearedThrough, clearing.clearedBefore)
    }
    return peerId
  }

  /** What its user has typed waits to be edited once more, unless a later edit has it. */
  private async undoEdit(
    { accountId, peerId }: Conversation,
    edit: ReturnType<typeof readEdit>,
    code: string,
    now: number,
  ): Promise<void> {
    const { localId, messageId, expectedRevision, previousValue, previousEditedAt, value } = edit
    const later = await this.database.run(
      `UPDATE chat_pending_command SET body=json_set(body,'$.previousValue',?4,'$.previousEditedAt',?5)
       WHERE account_id=?1 AND peer_id=?2 AND error IS NULL AND ${ofMessage}=?3
         AND json_extract(body,'$.previousValue')=?6`,
      [accountId, peerId, messageId, previousValue, previousEditedAt, value],
    )
    if (later.changes > 0) return
    // Unless it was edited elsewhere since.
    await this.database.run(
      `UPDATE private_messages SET value=?,edited_at=?
       WHERE user_account_id=? AND message_id=? AND revision=? AND (expires_at IS NULL OR expires_at>?)`,
      [previousValue, previousEditedAt, accountId, messageId, expectedRevision, now],
    )
    if (localId === null) return
    const refused = { value, messageKey: explainRefusedChange(code) }
    await new AccountRecords(this.database).put(accountId, refusedTextKeyPrefix(peerId) + localId, refused)
  }

  /** What was there comes back with the history, unless the conversation was cleared again since. */
  private async undoClearing(
    { accountId, peerId }: Conversation,
    clearedThrough: string,
    clearedBefore: string,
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

import { integer, type JsonRecord, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { MessageEdit } from '@/domain/chat/chats/chat_change'
import type { EditCommand } from '@/domain/chat/chats/chat_command'
import { explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import type { QueueEditOutcome } from '@/domain/chat/chats/chat_mutation_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { parseReceivedPayload, payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { mergeTimedText } from '@/domain/chat/messages/timed_text_edit'
import { refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import { ChatControlDao } from './chat_control_dao'
import { ConversationHeadDao } from './conversation_head_dao'
import { PendingCommandDao } from './pending_command_dao'
import { isEdit, messageOfCommand, type StoredEdit, stagedTimedEdit } from './stored_command'

const stagingTime = 7 * 24 * 60 * 60 * 1000
const mostStaged = 1000

const readStagedEdit = object((field) => ({
  actorUserId: field('actorUserId', text),
  messageRevision: field('messageRevision', integer),
  editedAt: field('editedAt', integer),
  value: field('value', text),
  stagedUntil: field('stagedUntil', integer),
}))

/**
 * Stores the user's edits until the server answers, and a peer's edit of a timed message until that message arrives.
 */
export class PendingEditDao {
  private readonly heads: ConversationHeadDao
  private readonly commands: PendingCommandDao

  constructor(private readonly database: AppDatabase) {
    this.heads = new ConversationHeadDao(database)
    this.commands = new PendingCommandDao(database)
  }

  /**
   * Changes the text at once, but the revision only when the server confirms the edit. Part of the caller's
   * transaction.
   */
  async queue(message: PrivateMessage, command: EditCommand, editedAt: number): Promise<QueueEditOutcome> {
    const { userAccountId: accountId, receiverId: peerId, revision } = message
    const { messageId, value } = command
    if (await new ChatControlDao(this.database).hidden({ accountId, peerId }, messageId)) return 'notEditable'
    const { changes } = await this.database.run(
      `UPDATE private_messages SET value=?4,edited_at=?5
       WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id=?3 AND revision=?6
         AND (expires_at IS NULL OR expires_at>?5)`,
      [accountId, peerId, messageId, value, editedAt, revision],
    )
    if (changes === 0) return 'notEditable'
    // This edit replaces any earlier one that was refused.
    await new AccountRecords(this.database).delete(accountId, refusedTextKeyPrefix(peerId) + message.id)
    await this.database.run(
      `DELETE FROM chat_pending_command
       WHERE account_id=?1 AND peer_id=?2 AND error IS NOT NULL AND ${messageOfCommand}=?3 AND ${isEdit}`,
      [accountId, peerId, messageId],
    )
    await this.commands.queue(accountId, {
      ...command,
      localId: message.id,
      previousValue: payloadToJsonText(message.payload),
      previousEditedAt: message.editedAt,
      localEditedAt: editedAt,
    })
    return 'queued'
  }

  /**
   * The server has accepted the edit. Its answer may leave out the new revision, and without that the user's next edit
   * would be refused as a conflict.
   */
  async confirm(conversation: Conversation, accepted: StoredEdit): Promise<void> {
    const { messageId, expectedRevision } = accepted
    const messageRevision = expectedRevision + 1
    await this.database.run(
      'UPDATE private_messages SET revision=? WHERE user_account_id=? AND message_id=? AND revision=?',
      [messageRevision, conversation.accountId, messageId, expectedRevision],
    )
    await this.goOnFrom(conversation, { ...accepted, messageRevision })
  }

  /** Undoes a refused edit. The user can edit its text once more, unless a later edit is based on it. */
  async undo(conversation: Conversation, refused: StoredEdit, code: string, now: number): Promise<void> {
    const { accountId, peerId } = conversation
    const { messageId, expectedRevision, value, localId, previousValue, previousEditedAt } = refused
    const later = (await this.waiting(conversation, messageId)).find((edit) => edit.previousValue === value)
    if (later) return this.commands.replace(accountId, { ...later, previousValue, previousEditedAt })
    // The message gets its old text back, unless it was edited elsewhere since.
    await this.database.run(
      `UPDATE private_messages SET value=?,edited_at=?
       WHERE user_account_id=? AND message_id=? AND revision=? AND (expires_at IS NULL OR expires_at>?)`,
      [previousValue, previousEditedAt, accountId, messageId, expectedRevision, now],
    )
    if (localId === null) return
    const words = { kind: 'edit', value, messageKey: explainRefusedChange(code) }
    await new AccountRecords(this.database).put(accountId, refusedTextKeyPrefix(peerId) + localId, words)
  }

  /**
   * Returns the message with its pending edit, if there is one. Also notes the message if it is the newest of its
   * conversation.
   */
  async decorate(message: NewPrivateMessage, now: number): Promise<NewPrivateMessage> {
    const received = { ...message, revision: message.revision ?? 0 }
    const { user_account_id: accountId, sender_id, receiver_id, message_id, ttl_seconds, type } = received
    if (!message_id) return received
    const isOwn = sender_id === accountId
    const conversation = { accountId, peerId: isOwn ? receiver_id : sender_id }
    await this.heads.noteHead(conversation, message_id)
    const isTimedText = Number(ttl_seconds) > 0 && type === 0
    return !isOwn && isTimedText
      ? this.applyStagedEdit(conversation, { ...received, message_id }, now)
      : this.applyLocalEdit(conversation, { ...received, message_id })
  }

  /** Keeps the newest edit of a message that has not arrived yet, for up to seven days. */
  async stageTimedEdit(
    conversation: Conversation,
    messageId: string,
    edit: JsonRecord,
    now: number,
  ): Promise<void> {
    const { accountId, peerId } = conversation
    const { changes } = await this.database.run(
      `INSERT INTO chat_pending_command(account_id,request_id,peer_id,body,message_key,error) VALUES(?,?,?,?,?,?)
       ON CONFLICT(account_id,request_id) DO UPDATE SET body=excluded.body
       WHERE json_extract(chat_pending_command.body,'$.messageRevision')
         < json_extract(excluded.body,'$.messageRevision')`,
      [
        accountId,
        stagedEditId(peerId, messageId),
        peerId,
        JSON.stringify({ ...edit, stagedUntil: now + stagingTime }),
        MessagePosition.key(messageId),
        stagedTimedEdit,
      ],
    )
    if (changes === 0) return
    await this.pruneTimedEdits(accountId, now)
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=?1 AND request_id IN (
         SELECT request_id FROM chat_pending_command WHERE account_id=?1 AND error=?2
         ORDER BY json_extract(body,'$.stagedUntil') DESC,rowid DESC LIMIT -1 OFFSET ?3)`,
      [accountId, stagedTimedEdit, mostStaged],
    )
  }

  async pruneTimedEdits(accountId: string, now: number): Promise<void> {
    await this.database.run(
      `DELETE FROM chat_pending_command
       WHERE account_id=? AND error=? AND json_extract(body,'$.stagedUntil')<=?`,
      [accountId, stagedTimedEdit, now],
    )
  }

  /**
   * Called when the server has a new text for a message. If this is the text of the user's oldest pending edit, later
   * edits are based on it from now on, and on this device the message keeps the text of the last one.
   */
  async goOnFrom(
    { accountId, peerId }: Conversation,
    { messageId, messageRevision, value }: Pick<MessageEdit, 'messageId' | 'messageRevision' | 'value'>,
  ): Promise<void> {
    const waiting = await this.waiting({ accountId, peerId }, messageId)
    const isOldest = waiting[0] !== undefined && contentOf(waiting[0].value) === contentOf(value)
    const later = isOldest
      ? waiting.slice(1)
      : waiting.filter(({ expectedRevision }) => expectedRevision === messageRevision)
    const last = later.at(-1)
    if (!last) return
    for (const [index, edit] of later.entries()) {
      const previousValue = index === 0 ? value : edit.previousValue
      await this.commands.replace(accountId, { ...edit, expectedRevision: messageRevision, previousValue })
    }
    await this.database.run(
      'UPDATE private_messages SET value=?,edited_at=? WHERE user_account_id=? AND message_id=? AND revision=?',
      [last.value, last.localEditedAt, accountId, messageId, messageRevision],
    )
  }

  private async applyStagedEdit(
    { accountId, peerId }: Conversation,
    message: StoredOnServer,
    now: number,
  ): Promise<NewPrivateMessage> {
    // Once the message has arrived, the waiting edit is removed, even if it cannot be applied.
    const staged = await this.database.first<{ body: string }>(
      'DELETE FROM chat_pending_command WHERE account_id=? AND request_id=? AND peer_id=? AND error=? RETURNING body',
      [accountId, stagedEditId(peerId, message.message_id), peerId, stagedTimedEdit],
    )
    const edit = staged && parseJson(staged.body, orNull(readStagedEdit))
    const isWanted =
      edit &&
      now < edit.stagedUntil &&
      now < (message.expires_at ?? Number.POSITIVE_INFINITY) &&
      message.revision < edit.messageRevision &&
      edit.actorUserId === peerId
    const value = isWanted && mergeTimedText(message.value, message.ttl_seconds ?? null, edit.value)
    if (!value) return message
    return { ...message, value, revision: edit.messageRevision, edited_at: edit.editedAt }
  }

  private async applyLocalEdit(
    { accountId, peerId }: Conversation,
    message: StoredOnServer,
  ): Promise<NewPrivateMessage> {
    const edit = (await this.waiting({ accountId, peerId }, message.message_id)).at(-1)
    if (edit?.expectedRevision !== message.revision) return message
    const { id, delivered_at, delivery_synced_at, ...columns } = message
    return { ...columns, value: edit.value, edited_at: edit.localEditedAt }
  }

  /** Returns the user's pending edits of a message, the oldest first. */
  private async waiting({ accountId, peerId }: Conversation, messageId: string): Promise<StoredEdit[]> {
    const waiting = await this.commands.read(
      `SELECT body FROM chat_pending_command
       WHERE account_id=? AND peer_id=? AND error IS NULL AND ${messageOfCommand}=? ORDER BY rowid`,
      [accountId, peerId, messageId],
    )
    return waiting.filter((command) => command.action === 'edit')
  }
}

type StoredOnServer = NewPrivateMessage & { readonly message_id: string; readonly revision: number }

/** The content identifies an edit, because encrypted texts are never the same by chance. */
const contentOf = (value: string) => parseReceivedPayload(value).content

function stagedEditId(peerId: string, messageId: string): string {
  return `incoming-timed-edit:${peerId}:${messageId}`
}

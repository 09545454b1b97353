import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageStatusValues } from '@/domain/chat/messages/message_status'
import { refusedTextKeyPrefix, takenBackKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { SqlParameter } from '@/platform/database/connection'
import { ChatControlDao } from '../controls/chat_control_dao'
import { isEdit } from '../controls/stored_command'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { deliveryScanKey } from '../delivery/ordinary_delivery_dao'
import { coverageKey } from '../history/conversation_sync_dao'
import { historyCheckKey } from '../history/history_check'
import { historyRequestKey } from '../history/history_request_dao'

const { failed, sentToServer } = messageStatusValues

const ofConversation = `user_account_id=?1
  AND ((sender_id=?1 AND receiver_id=?2) OR (sender_id=?2 AND receiver_id=?1))`

const quotedId = "CASE WHEN json_valid(reply_stub) THEN reply_stub->>'$.messageId' END"

const pieceSize = 1000

/**
 * Removes messages with all that belongs to them, as part of the caller's transaction. An open history request is
 * cancelled, because its next page could bring them back.
 */
export class MessageRemovalDao {
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
  }

  /** Keeps the message from coming back if the server sends it again; with `timedOnly`, only if it is a timed one. */
  async deleteMessage(
    conversation: Conversation,
    messageId: string,
    options: { timedOnly?: boolean } = {},
  ): Promise<void> {
    const { accountId, peerId } = conversation
    const isMessage = `${ofConversation} AND message_id=?3`
    const values = [accountId, peerId, messageId]
    await this.prepare(isMessage, values)
    await this.controls.markDeleted(conversation, messageId, options)
    await this.records.delete(accountId, historyRequestKey(peerId))
    await this.database.run(`DELETE FROM private_messages WHERE ${isMessage}`, values)
    await this.dropReceipts(conversation)
  }

  /**
   * Removes the text of edited or deleted messages from the replies that quote them; screens then read the replies
   * again. Call this once for many messages, because it reads all later messages of the conversation.
   */
  async dropQuotes({ accountId, peerId }: Conversation, messageIds: readonly string[]): Promise<void> {
    const [first] = messageIds.map(MessagePosition.key).sort(MessagePosition.compareKeys)
    if (!first) return
    await this.database.run(
      `UPDATE private_messages SET reply_stub=json_remove(reply_stub,'$.value')
       WHERE ${ofConversation} AND server_order_key>?3 AND ${quotedId} IN (SELECT value FROM json_each(?4))`,
      [accountId, peerId, first, JSON.stringify(messageIds)],
    )
  }

  /** Hides the message instead of deleting it, so that it can return at once if the server refuses the deletion. */
  async hideMessage({ accountId, peerId }: Conversation, messageId: string): Promise<void> {
    await this.controls.markDeleted({ accountId, peerId }, messageId)
    await this.records.delete(accountId, historyRequestKey(peerId))
    await this.dropRefusedEdits('user_account_id=? AND message_id=?', [accountId, messageId])
    await this.controls.tellHidden(accountId, messageId)
  }

  /**
   * Removes the 1000 oldest messages up to the boundary, because clearing a long history at once would hold up all
   * other queries. The history then no longer counts as fetched from the server. Returns false, and removes no
   * messages, if fewer are left.
   */
  async removeOldest({ accountId, peerId }: Conversation, boundary: string): Promise<boolean> {
    const oldestFrom = (sender: string, receiver: string) => `SELECT * FROM (
      SELECT id,server_order_key FROM private_messages WHERE user_account_id=?1 AND sender_id=${sender}
        AND receiver_id=${receiver} AND message_id IS NOT NULL AND server_order_key<=?3
      ORDER BY server_order_key LIMIT ${pieceSize})`
    const oldest = await this.database.all<{ id: number }>(
      `${oldestFrom('?1', '?2')} UNION ALL ${oldestFrom('?2', '?1')} ORDER BY server_order_key LIMIT ${pieceSize}`,
      [accountId, peerId, MessagePosition.key(boundary)],
    )
    if (oldest.length < pieceSize) return false
    await this.records.delete(accountId, historyRequestKey(peerId), coverageKey(peerId))
    const isOldest = 'id IN (SELECT value FROM json_each(?))'
    const ids = [JSON.stringify(oldest.map(({ id }) => id))]
    await this.prepare(isOldest, ids)
    await this.database.run(`DELETE FROM private_messages WHERE ${isOldest}`, ids)
    return true
  }

  /**
   * Removes all messages up to the boundary, except those that still wait to be sent. Unless the chat shows a later
   * message or a draft, its preview then says that it was cleared; without `keepMarker`, the preview is empty.
   */
  async clearHistory(
    conversation: Conversation,
    boundary: string,
    { keepMarker, now }: { keepMarker: boolean; now: number },
  ): Promise<void> {
    const { accountId, peerId } = conversation
    const orderKey = MessagePosition.key(boundary)
    const known = [historyRequestKey, coverageKey, historyCheckKey, deliveryScanKey].map((key) => key(peerId))
    await this.records.delete(accountId, ...known)
    await new LocalUnreadProjection(this.database).excludeThrough(conversation, boundary, now)
    await this.database.run(
      `UPDATE chats SET last_message_id=NULL,type_local_id=NULL,last_message=?4,last_message_status=2,
         preview_revision=0,unread_message_count=0,has_pending_delivery=0,history_sync_needed=1,
         projection_version=projection_version+1
       WHERE user_account_id=?1 AND peer_id=?2
         AND CASE WHEN last_message_id IS NULL THEN type_local_id IS NULL ELSE head_order_key<=?3 END`,
      [accountId, peerId, orderKey, keepMarker ? chatPreviewMarkers.historyCleared : ''],
    )
    await this.database.run(
      `INSERT INTO chat_local_clear(account_id,peer_id,order_key) VALUES(?,?,?)
       ON CONFLICT(account_id,peer_id) DO UPDATE SET order_key=MAX(order_key,excluded.order_key)`,
      [accountId, peerId, orderKey],
    )
    const isCleared = `${ofConversation} AND (message_id IS NOT NULL OR status=${failed}) AND server_order_key<=?3`
    const values = [accountId, peerId, orderKey]
    await this.prepare(isCleared, values)
    await this.database.run(`DELETE FROM private_messages WHERE ${isCleared}`, values)
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=? AND peer_id=? AND message_key<=? AND ${isEdit}`,
      values,
    )
    await this.database.run(
      'DELETE FROM ordinary_delivery_ack WHERE account_id=? AND peer_id=? AND order_key<=?',
      values,
    )
    await this.dropReceipts(conversation)
    const quoted = await this.database.all<{ id: string }>(
      `SELECT DISTINCT ${quotedId} AS id FROM private_messages
       WHERE ${ofConversation} AND server_order_key>?3 AND reply_stub IS NOT NULL`,
      values,
    )
    const isGone = (id: string) => {
      const key = MessagePosition.keyOrNull(id)
      return key !== null && MessagePosition.compareKeys(key, orderKey) <= 0
    }
    await this.dropQuotes(conversation, quoted.map(({ id }) => id).filter(isGone))
  }

  /** Clears the history (unless `boundary` is null), removes all drafts, and marks the chat as cleared. */
  async clearAll(conversation: Conversation, boundary: string | null, now: number): Promise<void> {
    const { accountId, peerId } = conversation
    if (boundary !== null) await this.clearHistory(conversation, boundary, { keepMarker: true, now })
    const isDraft = `${ofConversation} AND message_id IS NULL`
    await this.captureMedia(isDraft, [accountId, peerId])
    await this.captureOpen(isDraft, [accountId, peerId])
    await this.database.run(`DELETE FROM private_messages WHERE ${isDraft}`, [accountId, peerId])
    await this.database.run(
      `UPDATE chats SET last_message_id=NULL,type_local_id=NULL,last_message=?3,last_message_status=2,
         preview_revision=0,unread_message_count=0,projection_version=projection_version+1
       WHERE user_account_id=?1 AND peer_id=?2 AND last_message<>?3`,
      [accountId, peerId, chatPreviewMarkers.historyCleared],
    )
  }

  /** Call this before you delete messages that the server has. `condition`: the SQL that selects the messages. */
  async prepare(condition: string, values: readonly SqlParameter[]): Promise<void> {
    await this.captureSeen(condition, values)
    await this.captureMedia(condition, values)
    await this.dropRefusedEdits(condition, values)
  }

  /** Deletes refused edits of these messages. Otherwise their texts would return to the input field as new messages. */
  private async dropRefusedEdits(condition: string, values: readonly SqlParameter[]): Promise<void> {
    await this.database.run(
      `DELETE FROM user_settings WHERE (user_account_id,setting_key) IN (
         SELECT user_account_id,'${refusedTextKeyPrefix("'||receiver_id||'")}'||id FROM private_messages
         WHERE sender_id=user_account_id AND ${condition})`,
      values,
    )
  }

  /** Notes messages with files before they are deleted, so that the files are deleted later. */
  async captureMedia(condition: string, values: readonly SqlParameter[]): Promise<void> {
    await this.database.run(
      `INSERT OR IGNORE INTO chat_media_cleanup(account_id,local_id,body)
       SELECT user_account_id,id,json_object('id',id,'account',user_account_id,'messageId',message_id,
         'sender',sender_id,'receiver',receiver_id,'type',type,'value',value,'sentAt',sent_at,'status',status,
         'seenAt',seen_at,'expiresAt',expires_at)
       FROM private_messages WHERE type IN (1,2,4) AND ${condition}`,
      values,
    )
  }

  /** Notes drafts that may have reached the server, so that they do not come back. Called before they are deleted. */
  async captureOpen(condition: string, values: readonly SqlParameter[]): Promise<void> {
    await this.database.run(
      `INSERT OR IGNORE INTO user_settings(user_account_id,setting_key,value)
       SELECT user_account_id,'${takenBackKeyPrefix}'||id,receiver_id FROM private_messages
       WHERE status=${sentToServer} AND message_id IS NULL AND ${condition}`,
      values,
    )
  }

  /**
   * Queues the receipts of seen timed messages that the server still has to get, before the messages are deleted.
   * Otherwise the sender's copies would never expire.
   */
  private async captureSeen(condition: string, values: readonly SqlParameter[]): Promise<void> {
    await this.database.run(
      `INSERT OR IGNORE INTO chat_delivery_outbox(account_id,peer_id,message_id,range_start)
       SELECT user_account_id,sender_id,message_id,'timed.seen' FROM private_messages
       WHERE ttl_seconds IS NOT NULL AND seen_at IS NOT NULL AND seen_synced_at IS NULL
         AND receiver_id=user_account_id AND sender_id<>receiver_id AND message_id IS NOT NULL AND ${condition}`,
      values,
    )
  }

  /** Drops the delivery receipts of messages that are gone. */
  private async dropReceipts({ accountId, peerId }: Conversation): Promise<void> {
    await this.database.run(
      `DELETE FROM chat_delivery_outbox WHERE account_id=? AND peer_id=? AND range_start=char(0)
         AND NOT EXISTS (SELECT 1 FROM private_messages message
           WHERE message.user_account_id=account_id AND message.message_id=chat_delivery_outbox.message_id)`,
      [accountId, peerId],
    )
  }
}

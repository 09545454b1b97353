import { messageStatusValues } from '@/domain/chat/messages/message_status'
import { parseReplyStub, replyStubToJson } from '@/domain/chat/messages/reply_message_stub'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import {
  type NewPrivateMessage,
  type PrivateMessageRow,
  privateMessages,
} from '@/infrastructure/database/tables/private_messages'
import { explainMisfits } from '@/platform/database/text_limits'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PendingEditDao } from '../controls/pending_edit_dao'
import { DeliveryReceiptDao } from '../delivery/delivery_receipt_dao'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { type CopyArrival, mergeReceived } from './merge_received'
import { PrivateMessageDao } from './private_message_dao'
import { outgoingSeen } from './timed_seen'

export interface StoredMessage {
  /** False if the message was stored before. New details of this copy were added to the stored message. */
  readonly inserted: boolean
  readonly message: PrivateMessageRow
}

/** Stores messages from the server. All copies of a message share one row, whenever and however they arrive. */
export class IncomingMessageDao {
  /** How many messages were refused because an id is invalid or belongs to another message: a fault of the server. */
  collisions = 0
  private readonly messages: PrivateMessageDao
  private readonly controls: ChatControlDao
  private readonly edits: PendingEditDao
  private readonly receipts: DeliveryReceiptDao
  private readonly deliveries: OrdinaryDeliveryDao

  constructor(private readonly database: AppDatabase) {
    this.messages = new PrivateMessageDao(database)
    this.controls = new ChatControlDao(database)
    this.edits = new PendingEditDao(database)
    this.receipts = new DeliveryReceiptDao(database)
    this.deliveries = new OrdinaryDeliveryDao(database)
  }

  /**
   * Returns null, and stores nothing, if the message is known to be deleted, cleared or expired: it must not come back.
   * Also returns null if an id is invalid, or belongs to another message.
   */
  persistIncoming(received: NewPrivateMessage, arrival: CopyArrival): Promise<StoredMessage | null> {
    return this.database.transaction(async () => {
      if (explainMisfits(privateMessages.limits, received)) {
        this.collisions++
        return null
      }
      if (await this.isHidden(received, received.message_id ?? null)) return null
      const decorated = await this.withoutGoneQuote(await this.edits.decorate(received, arrival.now))
      const inserted = await this.insertIfAbsent(decorated, arrival.now)
      const message = inserted ?? (await this.merge(decorated, arrival))
      if (!message) return null
      await this.receipts.receipt(message)
      await this.noteDelivery(message, inserted !== null, arrival.fromHistory)
      return { inserted: inserted !== null, message }
    })
  }

  private isHidden(
    { user_account_id: accountId, sender_id, receiver_id, ttl_seconds }: NewPrivateMessage,
    messageId: string | null,
  ): Promise<boolean> {
    const peerId = sender_id === accountId ? receiver_id : sender_id
    return this.controls.hidden({ accountId, peerId }, messageId, { timed: (ttl_seconds ?? 0) > 0 })
  }

  /** Removes the quoted text if the quoted message was deleted or cleared. */
  private async withoutGoneQuote(message: NewPrivateMessage): Promise<NewPrivateMessage> {
    const quote = message.reply_stub ? parseReplyStub(message.reply_stub) : null
    if (!quote?.value || !(await this.isHidden(message, quote.messageId))) return message
    return { ...message, reply_stub: JSON.stringify(replyStubToJson({ ...quote, value: null })) }
  }

  private async insertIfAbsent(message: NewPrivateMessage, now: number): Promise<PrivateMessageRow | null> {
    const { seen_at: seenAt = null, ttl_seconds: ttl = null } = message
    const isOwn = message.sender_id === message.user_account_id
    if (!isOwn || seenAt === null || ttl === null)
      return this.database.insertIfAbsent('private_messages', message)
    // Inserts the message as unseen. `outgoingSeen`, which determines when an own timed message expires, accepts only
    // unseen messages.
    const unseen = { ...message, seen_at: null, expires_at: null, status: messageStatusValues.sentSuccess }
    const inserted = await this.database.insertIfAbsent('private_messages', unseen)
    const changes = inserted && outgoingSeen(inserted, seenAt, { now, isNew: true })
    return changes ? this.messages.change(inserted, changes) : inserted
  }

  private async merge(received: NewPrivateMessage, arrival: CopyArrival): Promise<PrivateMessageRow | null> {
    const stored = await this.messages.findByMessageId(received.user_account_id, received.message_id ?? null)
    if (stored?.sender_id !== received.sender_id || stored.receiver_id !== received.receiver_id) {
      this.collisions++
      return null
    }
    return this.messages.change(stored, mergeReceived(stored, received, arrival))
  }

  /** A delivered message is acknowledged to the server and counts as unread, unlike one from the history. */
  private async noteDelivery(
    message: PrivateMessageRow,
    isNew: boolean,
    fromHistory: boolean,
  ): Promise<void> {
    const { id, user_account_id, sender_id, receiver_id, ttl_seconds } = message
    const isIncoming = receiver_id === user_account_id && sender_id !== user_account_id
    if (!isIncoming || ttl_seconds !== null) return
    if (!fromHistory) {
      await this.deliveries.noteReceived(message)
      if (!isNew) await this.database.run(`DELETE FROM ${notUnread} WHERE local_id=?`, [id])
    } else if (isNew) {
      await this.database.insertIfAbsent(notUnread, { local_id: id })
    }
  }
}

const notUnread = 'ordinary_history_unread_exclusion'

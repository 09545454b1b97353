import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { OrdinarySeenRange, OutgoingTimedSeen } from '@/domain/chat/messages/seen_receipt_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PrivateMessageDao } from './private_message_dao'
import { incomingSeen, outgoingSeen } from './timed_seen'

export type OutgoingTimedSeenRow =
  | { readonly outcome: 'applied'; readonly message: PrivateMessageRow }
  | { readonly outcome: 'unchanged' | 'missing' }

/**
 * Stores when messages were first seen, and the receipts that the server still has to get. The outbox contains three
 * kinds of receipts, which differ in `range_start`: see `ChatDeliveryOutbox`.
 */
export class SeenReceiptDao {
  private readonly messages: PrivateMessageDao
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    this.messages = new PrivateMessageDao(database)
    this.controls = new ChatControlDao(database)
  }

  /** Marks a message of the peer as seen by the user. Returns null if there is no such unseen message. */
  markSingleMessageSeen(
    { accountId, peerId }: Conversation,
    messageId: string,
    seenAt: number,
  ): Promise<PrivateMessageRow | null> {
    return this.database.transaction(async () => {
      const message = await this.messages.findByMessageId(accountId, messageId)
      const isUnseen =
        message?.sender_id === peerId && message.receiver_id === accountId && message.seen_at === null
      return isUnseen ? this.messages.change(message, incomingSeen(message, seenAt)) : null
    })
  }

  /** Marks a timed message of the account as seen by the peer. */
  applyOutgoingTimedSeen(receipt: OutgoingTimedSeen, now: number): Promise<OutgoingTimedSeenRow> {
    const { accountId, peerId, messageId, seenAt, liveReceiptArrivalMillis } = receipt
    return this.database.transaction(async () => {
      const message = await this.messages.findByMessageId(accountId, messageId)
      if (!message) return { outcome: 'missing' }
      const isOwn = message.sender_id === accountId && message.receiver_id === peerId
      const changes = isOwn && outgoingSeen(message, seenAt, { now, liveReceiptArrivalMillis })
      if (!changes || (await this.controls.hidden(receipt, messageId))) return { outcome: 'unchanged' }
      return { outcome: 'applied', message: await this.messages.change(message, changes) }
    })
  }

  /**
   * Marks the messages of the range as seen, except timed ones, and returns how many have changed. `queue`: the account
   * has seen them, so the server must be told. `offlineJump`: the server is told even if no message has changed here.
   */
  applyOrdinarySeenRange(
    range: OrdinarySeenRange,
    seenAt: number,
    { queue = false, offlineJump = false }: { queue?: boolean; offlineJump?: boolean } = {},
  ): Promise<number> {
    const { forUserId, senderUserId, receiverUserId, fromMessageId, toMessageId } = range
    const from = MessagePosition.key(fromMessageId)
    const to = MessagePosition.key(toMessageId)
    const isOfAccount = forUserId === receiverUserId || (forUserId === senderUserId && !queue)
    if (senderUserId === receiverUserId || !isOfAccount || MessagePosition.compareKeys(from, to) > 0) {
      throw new RangeError('Invalid ordinary Seen range')
    }
    return this.database.transaction(async () => {
      const { changes } = await this.database.run(
        `UPDATE private_messages SET seen_at=?,status=4
         WHERE user_account_id=? AND sender_id=? AND receiver_id=? AND server_order_key BETWEEN ? AND ?
           AND seen_at IS NULL AND ttl_seconds IS NULL AND message_id IS NOT NULL
           AND type IN (0,1,2,4) AND status<>5`,
        [seenAt, forUserId, senderUserId, receiverUserId, from, to],
      )
      if (queue && (changes > 0 || offlineJump)) {
        await this.database.insertIfAbsent('chat_delivery_outbox', {
          account_id: forUserId,
          peer_id: senderUserId,
          message_id: toMessageId,
          range_start: fromMessageId,
        })
      }
      return changes
    })
  }

  async acknowledgeOrdinarySeen(
    { accountId, peerId }: Conversation,
    fromMessageId: string,
    toMessageId: string,
  ): Promise<void> {
    await this.database.run(
      'DELETE FROM chat_delivery_outbox WHERE account_id=? AND peer_id=? AND message_id=? AND range_start=?',
      [accountId, peerId, toMessageId, fromMessageId],
    )
  }

  pendingOrdinarySeen(accountId: string): Promise<{ from: string; to: string; peer: string }[]> {
    return this.database.all(
      `SELECT range_start AS "from",message_id AS "to",peer_id AS peer FROM chat_delivery_outbox
       WHERE account_id=? AND range_start NOT IN (char(0),'timed.seen')`,
      [accountId],
    )
  }

  /** Returns seen timed messages of which the server has to be told, even if they have disappeared since. */
  pendingTimedSeen(accountId: string): Promise<{ id: string; peer: string }[]> {
    return this.database.all(
      `SELECT message_id AS id,sender_id AS peer FROM private_messages
       WHERE user_account_id=?1 AND receiver_id=?1 AND sender_id<>?1 AND ttl_seconds IS NOT NULL
         AND seen_at IS NOT NULL AND seen_synced_at IS NULL
       UNION ALL
       SELECT message_id,peer_id FROM chat_delivery_outbox WHERE account_id=?1 AND range_start='timed.seen'`,
      [accountId],
    )
  }

  /** Notes that the server has the receipts of these timed messages. */
  markSeenSynced(accountId: string, messageIds: readonly string[], now: number): Promise<void> {
    const values = [accountId, JSON.stringify(messageIds)]
    return this.database.transaction(async () => {
      await this.database.run(
        `UPDATE private_messages SET seen_synced_at=?3
         WHERE user_account_id=?1 AND message_id IN (SELECT value FROM json_each(?2))`,
        [...values, now],
      )
      await this.database.run(
        `DELETE FROM chat_delivery_outbox
         WHERE account_id=?1 AND range_start='timed.seen' AND message_id IN (SELECT value FROM json_each(?2))`,
        values,
      )
    })
  }
}

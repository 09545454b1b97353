import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'

/** Stores delivery receipts of timed messages. `OrdinaryDeliveryDao` acknowledges all others. */
export class DeliveryReceiptDao {
  constructor(private readonly database: AppDatabase) {}

  /** Queues a receipt for a received timed message. Part of the transaction that stores the message. */
  async receipt(message: PrivateMessageRow): Promise<void> {
    const { user_account_id: accountId, sender_id: peerId, message_id } = message
    const isIncoming = message.receiver_id === accountId && peerId !== accountId
    const isKnown = message.delivered_at !== null || message.delivery_synced_at !== null
    if (message.ttl_seconds === null || message_id === null || !isIncoming || isKnown) return
    await this.database.insertIfAbsent('chat_delivery_outbox', {
      account_id: accountId,
      peer_id: peerId,
      message_id,
    })
  }

  /** Returns the queued receipts, except for those whose message is gone. */
  pending(accountId: string): Promise<{ id: string; peer: string }[]> {
    return this.database.all(
      `SELECT receipt.message_id AS id,receipt.peer_id AS peer FROM chat_delivery_outbox receipt
       JOIN private_messages message
         ON message.user_account_id=receipt.account_id AND message.message_id=receipt.message_id
       WHERE receipt.account_id=? AND receipt.range_start=char(0)`,
      [accountId],
    )
  }

  /** Notes that the server knows that these messages have arrived. */
  acknowledge(accountId: string, messageIds: readonly string[], now: number): Promise<void> {
    const ids = JSON.stringify(messageIds)
    return this.database.transaction(async () => {
      await this.database.run(
        `DELETE FROM chat_delivery_outbox
         WHERE account_id=? AND range_start=char(0) AND message_id IN (SELECT value FROM json_each(?))`,
        [accountId, ids],
      )
      await this.database.run(
        `UPDATE private_messages SET delivery_synced_at=?
         WHERE user_account_id=? AND message_id IN (SELECT value FROM json_each(?))`,
        [now, accountId, ids],
      )
    })
  }
}

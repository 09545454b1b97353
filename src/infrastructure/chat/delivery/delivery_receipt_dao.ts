import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'

/** Receipts of single messages that the server still has to get. Ordinary ones are confirmed up to a position. */
export class DeliveryReceiptDao {
  constructor(private readonly database: AppDatabase) {}

  /** Part of the transaction that stores the message: the server is told of each timed message by itself. */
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

  /** One whose message is gone need not be sent. */
  pending(accountId: string): Promise<{ id: string; peer: string }[]> {
    return this.database.all(
      `SELECT receipt.message_id AS id,receipt.peer_id AS peer FROM chat_delivery_outbox receipt
       JOIN private_messages message
         ON message.user_account_id=receipt.account_id AND message.message_id=receipt.message_id
       WHERE receipt.account_id=? AND receipt.range_start=char(0)`,
      [accountId],
    )
  }

  /** The server knows that these have arrived. */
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

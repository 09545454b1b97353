import type { AppDatabase } from '../../app_database'
import type { PrivateMessageRow } from '../../tables/private_messages'

/** Receipts of single messages that the server still has to get. Ordinary ones are confirmed up to a position. */
export class DeliveryReceiptDao {
  constructor(private readonly database: AppDatabase) {}

  /** Part of the transaction that stores the message: the server is told of each timed message by itself. */
  async receipt(message: PrivateMessageRow): Promise<void> {
    const { user_account_id: accountId, sender_id: peerId, message_id } = message
    const isIncoming = message.receiver_id === accountId && peerId !== accountId
    const isKnown = message.delivered_at !== null || message.delivery_synced_at !== null
    if (message.ttl_seconds === null || message_id === null || !isIncoming || isKnown) return
    await this.database.run(
      'INSERT OR IGNORE INTO chat_delivery_outbox(account_id,peer_id,message_id) VALUES(?,?,?)',
      [accountId, peerId, message_id],
    )
  }
}

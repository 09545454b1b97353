import type { Filled, Table } from '@/platform/database/table'

/** Receipts that still have to be sent to the server. */
export interface ChatDeliveryOutbox {
  account_id: string
  peer_id: string
  message_id: string
  /**
   * What the receipt confirms:
   * - the character with code 0 (the default): a timed message was delivered.
   * - "timed.seen": a timed message was seen. It has disappeared since.
   * - any other value is a message id: the messages from that one to `message_id` were seen, except timed ones.
   */
  range_start: Filled<string>
}

export const chatDeliveryOutbox: Table<ChatDeliveryOutbox> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_delivery_outbox(
      account_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      message_id TEXT NOT NULL,
      range_start TEXT NOT NULL DEFAULT (char(0)),
      PRIMARY KEY(account_id,peer_id,message_id,range_start)
    )`,
  ],
}

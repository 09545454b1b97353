import type { Filled, Table } from '@/platform/database/table'

/** Receipts that the server still has to get. */
export interface ChatDeliveryOutbox {
  account_id: string
  peer_id: string
  message_id: string
  /**
   * One character of code 0, the default: the delivery of a timed message. "timed.seen": a timed message that was
   * seen and has gone since. Any other value: everything from this message id up to `message_id` was seen.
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

import type { Table } from '@/platform/database/table'

/** For each conversation, the newest message that was ever stored here, even if it was deleted since. */
export interface ChatControlHead {
  account_id: string
  peer_id: string
  message_id: string
  order_key: Uint8Array
}

export const chatControlHead: Table<ChatControlHead> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_control_head(
      account_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      message_id TEXT NOT NULL,
      order_key BLOB NOT NULL,
      PRIMARY KEY(account_id,peer_id)
    )`,
  ],
}

import type { Table } from '@/platform/database/table'

/** Conversations that were cleared, here or elsewhere: messages at or before the position stay hidden. */
export interface ChatLocalClear {
  account_id: string
  peer_id: string
  order_key: Uint8Array
}

export const chatLocalClear: Table<ChatLocalClear> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_local_clear(
      account_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      order_key BLOB NOT NULL,
      PRIMARY KEY(account_id,peer_id)
    )`,
  ],
}

import type { Filled, Table } from '@/platform/database/table'

/** Messages that are hidden on this device, so that no synchronisation brings them back. */
export interface ChatLocalMessageDelete {
  account_id: string
  peer_id: string
  message_id: string
  /** The position of the message; null if it cannot be derived from the id. */
  order_key: Uint8Array | null
  /** 1: deleted. 2: a timed message that expired. 3: hidden only if the message is a timed one. */
  deleted: Filled<number>
}

export const chatLocalMessageDelete: Table<ChatLocalMessageDelete> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_local_message_delete(
      account_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      message_id TEXT NOT NULL,
      order_key BLOB,
      deleted INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY(account_id,peer_id,message_id)
    )`,
  ],
}

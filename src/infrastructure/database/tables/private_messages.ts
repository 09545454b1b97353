import type { Filled, NewRow, Row, RowChanges, Table } from '@/platform/database/table'

/**
 * Every private message of every account on this device, from the moment at which the user sends it or it arrives,
 * until it is deleted. Times are milliseconds since the epoch.
 */
export interface PrivateMessages {
  /** Incremented by every accepted edit. */
  revision: Filled<number>
  edited_at: number | null
  /** When the server was told that a timed message was delivered. */
  delivery_synced_at: number | null
  /**
   * The position in the conversation: 16 bytes that sort in the order of the messages. Derived from `message_id`, or
   * provisionally from `sent_at` until the server has assigned an id.
   */
  server_order_key: Uint8Array | null
  /** The local id, which is never reused. */
  id: Filled<number>
  user_account_id: string
  /** The server's id; null until the server has acknowledged an own message. */
  message_id: string | null
  workspace_id: string | null
  sender_id: string
  receiver_id: string
  /** A `MessageType`. */
  type: number
  /** The payload as JSON. */
  value: string
  sent_at: number
  /** The lifetime of a timed message. */
  ttl_seconds: number | null
  /** When a timed message disappears; null until its countdown has started. */
  expires_at: number | null
  /** A `MessageStatus`. */
  status: number
  delivered_at: number | null
  seen_at: number | null
  /** When the server was told that a timed message was seen. */
  seen_synced_at: number | null
  /** The message that this one replies to, as JSON. */
  reply_stub: string | null
}

export type PrivateMessageRow = Row<PrivateMessages>
export type NewPrivateMessage = NewRow<PrivateMessages>
export type PrivateMessageChanges = RowChanges<PrivateMessages>

export const privateMessages: Table<PrivateMessages> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "private_messages" (
      "revision" INTEGER NOT NULL DEFAULT 0,
      "edited_at" INTEGER NULL,
      "delivery_synced_at" INTEGER NULL,
      "server_order_key" BLOB NULL,
      "id" INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT,
      "user_account_id" TEXT NOT NULL,
      "message_id" TEXT NULL,
      "workspace_id" TEXT NULL,
      "sender_id" TEXT NOT NULL,
      "receiver_id" TEXT NOT NULL,
      "type" INTEGER NOT NULL,
      "value" TEXT NOT NULL,
      "sent_at" INTEGER NOT NULL,
      "ttl_seconds" INTEGER NULL,
      "expires_at" INTEGER NULL,
      "status" INTEGER NOT NULL,
      "delivered_at" INTEGER NULL,
      "seen_at" INTEGER NULL,
      "seen_synced_at" INTEGER NULL,
      "reply_stub" TEXT NULL
    )`,
    // Every index slows down the storing of messages. So there are only those that a query needs, limited to the rows
    // that it reads.
    'CREATE UNIQUE INDEX idx_pm_user_message_id ON private_messages (user_account_id, message_id)',
    'CREATE INDEX idx_pm_server_order ON private_messages (user_account_id, sender_id, receiver_id, server_order_key)',
    `CREATE INDEX idx_pm_unseen ON private_messages (user_account_id, sender_id, receiver_id, server_order_key)
      WHERE seen_at IS NULL AND ttl_seconds IS NULL`,
    'CREATE INDEX idx_pm_drafts ON private_messages (status, sent_at) WHERE message_id IS NULL',
    'CREATE INDEX idx_pm_sent ON private_messages (user_account_id, receiver_id) WHERE sender_id=user_account_id',
    'CREATE INDEX idx_pm_timed ON private_messages (user_account_id, expires_at) WHERE ttl_seconds IS NOT NULL',
    'CREATE INDEX idx_pm_media ON private_messages (user_account_id, type, sent_at) WHERE type<>0',
    'CREATE INDEX idx_pm_media_of_peer ON private_messages (user_account_id, sender_id, receiver_id, type, sent_at) WHERE type<>0',
  ],
  hasFollowedRows: true,
  limits: {
    user_account_id: [36, 36],
    message_id: [0, 36],
    workspace_id: [0, 36],
    sender_id: [36, 36],
    receiver_id: [36, 36],
  },
}

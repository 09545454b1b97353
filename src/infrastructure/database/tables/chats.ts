import type { Filled, Flag, NewRow, Row, Table } from '@/platform/database/table'

/** The chat list: one row for each conversation between an account and a peer, with its newest visible message. */
export interface Chats {
  user_account_id: string
  peer_id: string
  /** 0: a private conversation. */
  type: number
  /** The `id` in `private_messages` of the message that is shown as the preview. */
  type_local_id: number | null
  last_message_id: string | null
  /** The newest known message, even if it is not shown. */
  head_message_id: string | null
  /**
   * The position of the previewed message or, if it has no server id, of the newest known message, as in
   * `private_messages`.
   */
  head_order_key: Uint8Array | null
  preview_revision: Filled<number>
  /** Incremented by every write, so that the code notices when a row has changed since it was read. */
  projection_version: Filled<number>
  latest_incoming_message_id: string | null
  /** Incoming messages up to this one are acknowledged as delivered. */
  delivered_through_message_id: string | null
  has_pending_delivery: Filled<Flag>
  /** Whether messages may be missing between the newest stored one and the end of the conversation. */
  history_sync_needed: Filled<Flag>
  /** The preview: the message as JSON, one of the `chatPreviewMarkers`, or an empty text. */
  last_message: string
  /** A `MessageStatus`. */
  last_message_status: number
  name: string
  last_message_time_millis: number
  unread_message_count: Filled<number>
}

export type ChatRow = Row<Chats>
export type NewChat = NewRow<Chats>

export const chats: Table<Chats> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "chats" (
      "user_account_id" TEXT NOT NULL,
      "peer_id" TEXT NOT NULL,
      "type" INTEGER NOT NULL,
      "type_local_id" INTEGER NULL,
      "last_message_id" TEXT NULL,
      "head_message_id" TEXT NULL,
      "head_order_key" BLOB NULL,
      "preview_revision" INTEGER NOT NULL DEFAULT 0,
      "projection_version" INTEGER NOT NULL DEFAULT 0,
      "latest_incoming_message_id" TEXT NULL,
      "delivered_through_message_id" TEXT NULL,
      "has_pending_delivery" INTEGER NOT NULL DEFAULT 0 CHECK ("has_pending_delivery" IN (0, 1)),
      "history_sync_needed" INTEGER NOT NULL DEFAULT 0 CHECK ("history_sync_needed" IN (0, 1)),
      "last_message" TEXT NOT NULL,
      "last_message_status" INTEGER NOT NULL,
      "name" TEXT NOT NULL,
      "last_message_time_millis" INTEGER NOT NULL,
      "unread_message_count" INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY ("user_account_id", "peer_id")
    )`,
    'CREATE INDEX idx_chats_user_time ON chats (user_account_id, last_message_time_millis, peer_id)',
    'CREATE INDEX idx_chats_account_delivery ON chats (user_account_id, has_pending_delivery DESC, last_message_time_millis DESC, head_order_key DESC, peer_id ASC)',
  ],
  hasFollowedRows: true,
  limits: { user_account_id: [36, 36], peer_id: [36, 36] },
}

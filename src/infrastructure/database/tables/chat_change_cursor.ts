import type { Table } from '@/platform/database/table'

/** The newest change that the server has replayed, for each scope. Live changes do not count. It only moves forward. */
export interface ChatChangeCursor {
  account_id: string
  /** A peer's id for changes to messages, or an empty text for changes to whole conversations. */
  scope: string
  event_id: string
  order_key: Uint8Array
}

export const chatChangeCursor: Table<ChatChangeCursor> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_change_cursor(
      account_id TEXT NOT NULL,
      scope TEXT NOT NULL,
      event_id TEXT NOT NULL,
      order_key BLOB NOT NULL,
      PRIMARY KEY(account_id,scope)
    )`,
  ],
}

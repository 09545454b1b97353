import type { Table } from '@/platform/database/table'

/** Deleted messages whose media files may still be on the device. */
export interface ChatMediaCleanup {
  account_id: string
  /** The `id` that the message had in `private_messages`. */
  local_id: number
  /** The parts of the message that are needed to find its files, as a JSON object. */
  body: string
}

export const chatMediaCleanup: Table<ChatMediaCleanup> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_media_cleanup(
      account_id TEXT NOT NULL,
      local_id INTEGER NOT NULL,
      body TEXT NOT NULL,
      PRIMARY KEY(account_id,local_id)
    )`,
  ],
}

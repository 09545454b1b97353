import type { Table } from '@/platform/database/table'

/** Messages that came from the history rather than by delivery, and so never count as unread. */
export interface OrdinaryHistoryUnreadExclusion {
  /** The `id` in `private_messages`. */
  local_id: number
}

export const ordinaryHistoryUnreadExclusion: Table<OrdinaryHistoryUnreadExclusion> = {
  create: [
    `CREATE TABLE IF NOT EXISTS ordinary_history_unread_exclusion(
      local_id INTEGER PRIMARY KEY REFERENCES private_messages(id) ON DELETE CASCADE
    )`,
    // Foreign keys are not enforced on this connection.
    `CREATE TRIGGER IF NOT EXISTS ordinary_history_unread_exclusion_cleanup
      AFTER DELETE ON private_messages BEGIN
        DELETE FROM ordinary_history_unread_exclusion WHERE local_id=OLD.id;
      END`,
  ],
}

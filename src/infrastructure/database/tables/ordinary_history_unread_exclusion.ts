import type { Table } from '@/platform/database/table'

/** Messages that were loaded with the history. They do not count as unread, unless they are also delivered later. */
export interface OrdinaryHistoryUnreadExclusion {
  /** The `id` in `private_messages`. */
  local_id: number
}

export const ordinaryHistoryUnreadExclusion: Table<OrdinaryHistoryUnreadExclusion> = {
  create: [
    `CREATE TABLE IF NOT EXISTS ordinary_history_unread_exclusion(
      local_id INTEGER PRIMARY KEY REFERENCES private_messages(id) ON DELETE CASCADE
    )`,
    // A trigger, because foreign keys are not enforced on this connection.
    `CREATE TRIGGER IF NOT EXISTS ordinary_history_unread_exclusion_cleanup
      AFTER DELETE ON private_messages BEGIN
        DELETE FROM ordinary_history_unread_exclusion WHERE local_id=OLD.id;
      END`,
  ],
}

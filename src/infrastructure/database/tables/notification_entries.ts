import type { Filled, Flag, Row, Table } from '@/platform/database/table'

export interface NotificationEntries {
  account_id: string
  id: string
  kind: 'announcement' | 'system'
  /** The notification as a JSON object. The list is sorted by its "createdAt" or, without one, by "publishedAt". */
  payload: string
  is_read: Filled<Flag>
}
export type NotificationEntryRow = Row<NotificationEntries>

export const notificationEntries: Table<NotificationEntries> = {
  create: [
    `CREATE TABLE IF NOT EXISTS notification_entries (
      account_id TEXT NOT NULL,
      id TEXT NOT NULL,
      kind TEXT NOT NULL,
      payload TEXT NOT NULL,
      is_read INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY(account_id,id)
    )`,
    'CREATE INDEX IF NOT EXISTS idx_notification_account_kind ON notification_entries(account_id,kind)',
  ],
}

import type { Table } from '@/platform/database/table'

/** Events that were claimed for display in the last three days, so that none is shown twice. */
export interface PushReceipts {
  account_id: string
  event_id: string
  created_at: number
}

export const pushReceipts: Table<PushReceipts> = {
  create: [
    `CREATE TABLE IF NOT EXISTS push_receipts (
      account_id TEXT NOT NULL,
      event_id TEXT NOT NULL,
      created_at INTEGER NOT NULL,
      PRIMARY KEY(account_id,event_id)
    )`,
    'CREATE INDEX IF NOT EXISTS idx_push_receipts_created ON push_receipts(created_at)',
  ],
}

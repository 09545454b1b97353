import type { Table } from '@/platform/database/table'

/** Locks, so that only one piece of code at a time works on an account's withdrawals. */
export interface PaymentOperationLocks {
  account_id: string
  scope: string
  owner_token: string
  /** Whole seconds since the epoch, by SQLite's clock. */
  expires_at: number
}

export const paymentOperationLocks: Table<PaymentOperationLocks> = {
  create: [
    `CREATE TABLE IF NOT EXISTS payment_operation_locks (
      account_id TEXT NOT NULL,
      scope TEXT NOT NULL,
      owner_token TEXT NOT NULL,
      expires_at INTEGER NOT NULL,
      PRIMARY KEY(account_id, scope)
    )`,
  ],
}

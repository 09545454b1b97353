import type { Table } from '@/platform/database/table'

/** Who may work on the payments of an account and purpose just now. */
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

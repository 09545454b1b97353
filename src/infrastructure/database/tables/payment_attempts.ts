import type { Table } from '@/platform/database/table'

/** The one payment under way for an account and purpose: resumed with the same key, never begun twice. */
export interface PaymentAttempts {
  account_id: string
  /** What the payment is for, in the caller's words. */
  scope: string
  /** The idempotency key, as in the payload. */
  attempt_key: string
  payload: string
  /** Null until the service has given one. */
  payment_id: string | null
}

export const paymentAttempts: Table<PaymentAttempts> = {
  create: [
    `CREATE TABLE IF NOT EXISTS payment_attempts (
      account_id TEXT NOT NULL,
      scope TEXT NOT NULL,
      attempt_key TEXT NOT NULL,
      payload TEXT NOT NULL,
      payment_id TEXT,
      PRIMARY KEY(account_id, scope)
    )`,
  ],
}

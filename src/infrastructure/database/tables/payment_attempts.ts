import type { Table } from '@/platform/database/table'

/**
 * The current payment, withdrawal or verification for an account and scope. It is always continued with the same key,
 * so that it is not carried out twice.
 */
export interface PaymentAttempts {
  account_id: string
  /** Identifies what the payment is for. Chosen by the caller. */
  scope: string
  /** The idempotency key. The payload contains it, too. */
  attempt_key: string
  payload: string
  /** The id that the service has assigned; null until this device knows it. */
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

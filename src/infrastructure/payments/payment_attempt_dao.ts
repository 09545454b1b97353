import { type JsonReader, object, parseJson, text } from '@/core/json/json_reader'
import { type PaymentAttempt, withdrawalScope } from '@/domain/payments/payment_attempt'
import { rial } from '@/domain/payments/rial'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import type { SqlParameter } from '@/platform/database/connection'

export type PaymentAttemptRefusal =
  'payment.operation_in_progress' | 'payment.operation_lock_lost' | 'payment.attempt_changed'

/** Thrown if a change of an attempt or a lock is refused, or if a lock was lost. The refused change was not written. */
export class PaymentAttemptException extends Error {
  override readonly name = 'PaymentAttemptException'

  constructor(readonly code: PaymentAttemptRefusal) {
    super(code)
  }
}

interface AttemptLock {
  readonly accountId: string
  readonly token: string
  isActive: boolean
}

/** An SQL condition, with its values, that has to hold whenever an attempt is written. */
type Fence = readonly [condition: string, values: readonly SqlParameter[]]

// In seconds since 1970. SQLite reads the clock when it runs the statement, which may have had to wait.
const now = "CAST(strftime('%s', 'now') AS INTEGER)"
const leaseSeconds = 120
const ownLock = 'account_id=? AND scope=? AND owner_token=?'

/**
 * The lock that the running work holds. While the lock lasts, only this work, with everything that it starts, may write
 * the account's withdrawal.
 */
const heldLock = new AsyncVariable<AttemptLock>('payment_attempt_lock')

/** Stores the current payment or withdrawal by account and scope, and the lock on withdrawals. */
export class PaymentAttemptDao {
  constructor(private readonly database: AppDatabase) {}

  async withLock<T>(accountId: string, action: () => Promise<T>): Promise<T> {
    if (heldBy(accountId, withdrawalScope)) throw new PaymentAttemptException('payment.operation_in_progress')
    const lock: AttemptLock = { accountId, token: crypto.randomUUID(), isActive: true }
    const taken = await this.database.run(
      `INSERT INTO payment_operation_locks(account_id, scope, owner_token, expires_at)
       VALUES (?, ?, ?, ${now} + ${leaseSeconds})
       ON CONFLICT(account_id, scope) DO UPDATE SET
         owner_token=excluded.owner_token, expires_at=excluded.expires_at
       -- Also replaces a lock that would last longer: it was taken while the device's date was wrong.
       WHERE payment_operation_locks.expires_at NOT BETWEEN ${now} + 1 AND ${now} + ${leaseSeconds}`,
      [accountId, withdrawalScope, lock.token],
    )
    if (taken.changes !== 1) throw new PaymentAttemptException('payment.operation_in_progress')
    try {
      return await heldLock.run(lock, async () => {
        const value = await action()
        // Throws if the lock has expired meanwhile, because other work may have changed something since.
        await this.refreshLock(accountId)
        return value
      })
    } finally {
      lock.isActive = false
      await this.database.run(`DELETE FROM payment_operation_locks WHERE ${ownLock}`, [
        accountId,
        withdrawalScope,
        lock.token,
      ])
    }
  }

  /** Renews the lock for its full time. Throws if the running work does not hold the lock. */
  async refreshLock(accountId: string): Promise<void> {
    const lock = heldBy(accountId, withdrawalScope)
    const renewed = lock?.isActive
      ? await this.database.run(
          `UPDATE payment_operation_locks SET expires_at=${now} + ${leaseSeconds}
           WHERE ${ownLock} AND expires_at > ${now}`,
          [accountId, withdrawalScope, lock.token],
        )
      : null
    if (renewed?.changes !== 1) throw new PaymentAttemptException('payment.operation_lock_lost')
  }

  /** Stores the attempt if the scope has none. Returns the attempt that is stored then. */
  claim(accountId: string, scope: string, attempt: PaymentAttempt): Promise<PaymentAttempt> {
    const [condition, values] = fence(accountId, scope)
    return this.database.transaction(async () => {
      await this.database.run(
        `INSERT INTO payment_attempts(account_id, scope, attempt_key, payload, payment_id)
         SELECT ?, ?, ?, ?, ? WHERE ${condition}
         ON CONFLICT(account_id, scope) DO NOTHING`,
        [accountId, scope, attempt.key, toJson(attempt), attempt.paymentId, ...values],
      )
      await this.assertWritable(accountId, scope)
      return (await this.read(accountId, scope)) ?? attempt
    })
  }

  async read(accountId: string, scope: string): Promise<PaymentAttempt | null> {
    if (heldBy(accountId, scope)) await this.assertWritable(accountId, scope)
    const row = await this.database.first<{ payload: string }>(
      'SELECT payload FROM payment_attempts WHERE account_id=? AND scope=?',
      [accountId, scope],
    )
    return row && parseJson(row.payload, readAttempt)
  }

  async save(accountId: string, scope: string, attempt: PaymentAttempt): Promise<void> {
    const [condition, values] = fence(accountId, scope)
    const { paymentId } = attempt
    const saved = await this.database.run(
      `UPDATE payment_attempts SET payload=?, payment_id=?
       WHERE account_id=? AND scope=? AND attempt_key=? AND (payment_id IS NULL OR payment_id=?) AND ${condition}`,
      [toJson(attempt), paymentId, accountId, scope, attempt.key, paymentId, ...values],
    )
    if (saved.changes !== 1) await this.refuse(accountId, scope)
  }

  async clear(accountId: string, scope: string, key: string): Promise<void> {
    const [condition, values] = fence(accountId, scope)
    const cleared = await this.database.run(
      `DELETE FROM payment_attempts WHERE account_id=? AND scope=? AND attempt_key=? AND ${condition}`,
      [accountId, scope, key, ...values],
    )
    if (cleared.changes !== 1) await this.refuse(accountId, scope)
  }

  private async refuse(accountId: string, scope: string): Promise<never> {
    await this.assertWritable(accountId, scope)
    throw new PaymentAttemptException('payment.attempt_changed')
  }

  private async assertWritable(accountId: string, scope: string): Promise<void> {
    const [condition, values] = fence(accountId, scope)
    if (await this.database.first(`SELECT 1 WHERE ${condition}`, values)) return
    throw new PaymentAttemptException(
      heldBy(accountId, scope) ? 'payment.operation_lock_lost' : 'payment.operation_in_progress',
    )
  }
}

function heldBy(accountId: string, scope: string): AttemptLock | null {
  const lock = heldLock.get()
  return lock?.accountId === accountId && scope === withdrawalScope ? lock : null
}

/**
 * Returns the condition under which the running work may write: it holds the lock, or nobody does. An expired lock
 * still counts for work without a lock, because its holder may have been killed while a request was running.
 */
function fence(accountId: string, scope: string): Fence {
  const lock = heldBy(accountId, scope)
  if (lock && !lock.isActive) throw new PaymentAttemptException('payment.operation_lock_lost')
  const locked = 'SELECT 1 FROM payment_operation_locks WHERE account_id=? AND scope=?'
  return lock
    ? [`EXISTS (${locked} AND expires_at > ${now} AND owner_token=?)`, [accountId, scope, lock.token]]
    : [`NOT EXISTS (${locked})`, [accountId, scope]]
}

const readAttempt: JsonReader<PaymentAttempt> = object((field) => ({
  key: field('key', text),
  paymentId: field('paymentId', text, null),
  redirectUrl: field('redirectUrl', text, null),
  amountRial: field('amountRial', rial, null),
  resourceId: field('resourceId', text, null),
}))

function toJson({ resourceId, ...attempt }: PaymentAttempt): string {
  return JSON.stringify(resourceId === null ? attempt : { ...attempt, resourceId })
}

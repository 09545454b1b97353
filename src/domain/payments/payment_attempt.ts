import type { Result } from '@/core/errors/result'
import type { Rial } from './rial'

/**
 * An account's last payment, withdrawal or verification in one scope, such as an order. While it is in progress, it is
 * resumed instead of being begun twice.
 */
export interface PaymentAttempt {
  /** The idempotency key. It is stored before the first request, and each retry sends the same one. */
  readonly key: string
  /** The id of what the service has created for the key; null until this device knows it. */
  readonly paymentId: string | null
  readonly redirectUrl: string | null
  /** The amount of the payment or withdrawal; null if it is not known. */
  readonly amountRial: Rial | null
  /** The bank account to which a withdrawal goes; null for everything else. */
  readonly resourceId: string | null
}

export const newPaymentAttempt = (changes: Partial<PaymentAttempt> = {}): PaymentAttempt => ({
  key: crypto.randomUUID(),
  paymentId: null,
  redirectUrl: null,
  amountRial: null,
  resourceId: null,
  ...changes,
})

/** The scope of all withdrawals of an account, and the only one that has a lock: see `withLock`. */
export const withdrawalScope = 'financial:withdrawal'

/**
 * Stores the attempts of the account in `AccountContext`. They survive restarts and signing out. The scope is a text
 * that the caller chooses, such as "workspace:" and the id of the order.
 *
 * These failures have codes of their own: `payment.operation_in_progress` while other work holds the scope's lock,
 * `payment.operation_lock_lost` when this work no longer holds it, `payment.attempt_changed` when the stored attempt is
 * gone, or has another key or payment by now.
 */
export abstract class PaymentAttemptRepository {
  abstract read(scope: string): Promise<Result<PaymentAttempt | null>>
  /** Stores the attempt if the scope has none. Returns the one that is stored then, which may be an earlier attempt. */
  abstract claim(scope: string, attempt: PaymentAttempt): Promise<Result<PaymentAttempt>>
  /** Updates the stored attempt that has the same key. Its `paymentId` can be set once and never changed. */
  abstract save(scope: string, attempt: PaymentAttempt): Promise<Result<void>>
  abstract clear(scope: string, key: string): Promise<Result<void>>

  /**
   * Runs the action under a lock: no other work, in this window or another one, can change the account's withdrawal
   * attempt meanwhile. The lock expires after two minutes, in case its holder was killed. So longer work renews it with
   * `refreshLock`, also right before a request that must not be made twice. Work that has lost the lock can write
   * nothing more and fails.
   */
  abstract withLock<T>(action: () => Promise<Result<T>>): Promise<Result<T>>
  abstract refreshLock(): Promise<Result<void>>
}

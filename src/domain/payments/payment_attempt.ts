import type { Result } from '@/core/errors/result'
import type { Rial } from './rial'

/** The one payment, or withdrawal, that is under way for an account and a scope: resumed, never begun twice. */
export interface PaymentAttempt {
  /** The idempotency key: stored before a service hears of it, and sent again unchanged. */
  readonly key: string
  /** The payment or withdrawal that the service has made for the key; null until it has said so. */
  readonly paymentId: string | null
  readonly redirectUrl: string | null
  /** What was asked to be paid, if that was said. */
  readonly amountRial: Rial | null
  /** The bank account of a withdrawal. */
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

/** The scope of the withdrawals, the only one with a lock. */
export const withdrawalScope = 'financial:withdrawal'

/**
 * The attempts of the account on whose behalf the work runs. They outlive restarts and signing out. A scope is the
 * caller's own text, such as "workspace:" and the order's identifier.
 *
 * Failures keep their code: `payment.operation_in_progress` while somebody else holds the scope's lock,
 * `payment.operation_lock_lost` when this work held it for too long, `payment.attempt_changed` when the stored attempt
 * has another key or payment by now.
 */
export abstract class PaymentAttemptRepository {
  abstract read(scope: string): Promise<Result<PaymentAttempt | null>>
  /** Stores the attempt if the scope has none. Answers the one that is stored then: the first claim wins. */
  abstract claim(scope: string, attempt: PaymentAttempt): Promise<Result<PaymentAttempt>>
  /** Changes the stored attempt with this key. Its payment is written once and never replaced. */
  abstract save(scope: string, attempt: PaymentAttempt): Promise<Result<void>>
  abstract clear(scope: string, key: string): Promise<Result<void>>

  /**
   * Runs work on the account's withdrawals while nobody else does, in this window or another one. The lock ends by
   * itself after two minutes, in case its holder was killed: whoever works longer renews it with `refreshLock`, also
   * right before a request that must not be made twice. Work that has lost it can write nothing more and fails.
   */
  abstract withLock<T>(action: () => Promise<Result<T>>): Promise<Result<T>>
  abstract refreshLock(): Promise<Result<void>>
}

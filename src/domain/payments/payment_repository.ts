import type { Result } from '@/core/errors/result'
import type { PaymentSnapshot } from './payment_snapshot'

/** The account's payments at the wallet service. */
export abstract class PaymentRepository {
  /**
   * Creates a payment. If the key was used before, returns the payment that exists for it, even if its intent was
   * another one.
   */
  abstract create(payment: {
    /** Issued by the service that manages the order. */
    paymentIntent: string
    idempotencyKey: string
  }): Promise<Result<PaymentSnapshot>>
  abstract read(paymentId: string): Promise<Result<PaymentSnapshot>>
  /** Like `read`, but has the service ask the payment gateway first. */
  abstract check(paymentId: string): Promise<Result<PaymentSnapshot>>
  /** Returns the payment that was created with the key; null if the service says that there is none. */
  abstract findByKey(idempotencyKey: string): Promise<Result<PaymentSnapshot | null>>
}

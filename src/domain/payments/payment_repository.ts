import type { Result } from '@/core/errors/result'
import type { PaymentSnapshot } from './payment_snapshot'

/** The account's payments at the wallet service. */
export abstract class PaymentRepository {
  /** A repeated key answers the payment that it has already made, whatever the intent. */
  abstract create(payment: {
    /** From the service whose order is paid. */
    paymentIntent: string
    idempotencyKey: string
  }): Promise<Result<PaymentSnapshot>>
  abstract read(paymentId: string): Promise<Result<PaymentSnapshot>>
  /** Has the service ask the gateway first. */
  abstract check(paymentId: string): Promise<Result<PaymentSnapshot>>
  /** The payment made for the key; null when the service says that there is none. */
  abstract findByKey(idempotencyKey: string): Promise<Result<PaymentSnapshot | null>>
}

import type { Result } from '@/core/errors/result'
import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { errorNotice, infoNotice, type Notice, successNotice } from './notice'

/** Returns the message for a user who wanted to pay; null if the page for the payment is about to open instead. */
export function paymentNotice(payment: Result<PaymentSnapshot>): Notice | null {
  if (!payment.ok) return errorNotice(payment.failure)
  const { status } = payment.value
  if (status === 'awaitingGateway') return null
  return (status === 'paid' ? successNotice : infoNotice)(`commerce.payment.${status}`)
}

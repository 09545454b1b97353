import type { Result } from '@/core/errors/result'
import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { errorNotice, infoNotice, type Notice, successNotice } from './notice'

/** What to tell somebody who wanted to pay; nothing when the payment's page is taking the application's place. */
export function paymentNotice(payment: Result<PaymentSnapshot>): Notice | null {
  if (!payment.ok) return errorNotice(payment.failure)
  const { status } = payment.value
  if (status === 'awaitingGateway') return null
  return (status === 'paid' ? successNotice : infoNotice)(`commerce.payment.${status}`)
}

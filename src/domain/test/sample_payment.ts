import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'

/** A payment that waits for its gateway. */
export const samplePayment = (changes: Partial<PaymentSnapshot> = {}): PaymentSnapshot => ({
  paymentId: 'p1',
  status: 'awaitingGateway',
  redirectUrl: null,
  amount: null,
  refId: null,
  nextCheckAtUtc: null,
  source: null,
  ...changes,
})

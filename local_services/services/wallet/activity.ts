/*
 * Builds a user's list of transactions from payments, orders without a payment, sales and
 * withdrawals. Each source is mapped to the same shape, then all are joined and sorted by time.
 * The list is put together anew on each call, so statuses are those of the moment.
 */
import type { Frame } from '../../frame/service.ts'
import { ordersOf } from '../workspace/order.ts'
import { paymentOf, paymentsOf } from './payment.ts'
import { salesOf } from './sale.ts'
import { statusOf, withdrawalsOf } from './withdrawal.ts'

/** A transaction: money that a user has received or paid, or tried to pay. */
export interface Activity {
  id: string
  kind: 'TopUp' | 'Purchase' | 'VerificationFee' | 'Refund' | 'Withdrawal' | 'Sale'
  status: 'Pending' | 'Completed' | 'Failed' | 'Cancelled' | 'RequiresReview' | 'Refunded'
  amountRial: number
  direction: 'Credit' | 'Debit'
  /** Milliseconds since the epoch. */
  at: number
  reference: string | null
  relatedId: string | null
}

/**
 * Has an entry for each payment status; an expired payment is shown as failed.
 */
const ofPayments = {
  AwaitingGateway: 'Pending',
  Paid: 'Completed',
  Failed: 'Failed',
  Cancelled: 'Cancelled',
  Expired: 'Failed',
} as const

/** Newest first. */
export function activitiesOf(place: Pick<Frame, 'state' | 'now'>, userId: string): Activity[] {
  const payments = paymentsOf(place, userId).map((payment): Activity => {
    const isTopUp = payment.source === ''
    // Any other source counts as a purchase, so a new kind of fee needs its own case here.
    const kind = payment.source === 'FinancialVerification' ? 'VerificationFee' : 'Purchase'
    return {
      id: payment.id,
      kind: isTopUp ? 'TopUp' : kind,
      status: ofPayments[payment.status],
      amountRial: payment.amountRial,
      direction: isTopUp ? 'Credit' : 'Debit',
      at: payment.createdAt,
      reference: payment.reference,
      relatedId: payment.id,
    }
  })
  // Orders without a payment: those that exist from the start, and free ones.
  const memberships = ordersOf(place, userId)
    .filter(({ id, status }) => ['Succeeded', 'Refunded'].includes(status) && !paymentOf(place, id))
    .map((order): Activity => {
      // Orders with a payment were filtered out above because the payment already stands for them;
      // listing both would show the money twice.
      const isRefund = order.status === 'Refunded'
      // `finalAmount` is a tenth of the amount in rials: 90,000 is listed as 900,000.
      return {
        id: order.id,
        kind: isRefund ? 'Refund' : 'Purchase',
        status: isRefund ? 'Refunded' : 'Completed',
        amountRial: order.finalAmount * 10,
        direction: isRefund ? 'Credit' : 'Debit',
        at: order.createdAt,
        reference: order.id.slice(-12),
        relatedId: order.id,
      }
    })
  const sales = salesOf(place, userId).map(
    (sale): Activity => ({
      id: sale.orderId,
      kind: 'Sale',
      status: 'Completed',
      amountRial: sale.grossRial,
      direction: 'Credit',
      at: sale.soldAt,
      reference: null,
      relatedId: sale.orderId,
    }),
  )
  const withdrawals = withdrawalsOf(place, userId).map((withdrawal): Activity => {
    // Only the two final statuses keep their names. Whatever else `statusOf` returns is shown as
    // pending.
    const status = statusOf(place, withdrawal)
    return {
      id: withdrawal.id,
      kind: 'Withdrawal',
      status: status === 'Completed' || status === 'Cancelled' ? status : 'Pending',
      amountRial: withdrawal.amountRial,
      direction: 'Debit',
      at: withdrawal.createdAt,
      reference: null,
      relatedId: withdrawal.id,
    }
  })
  // Entries with the same time keep the order of the sources, because the sort is stable.
  return [payments, memberships, sales, withdrawals].flat().sort((one, other) => other.at - one.at)
}

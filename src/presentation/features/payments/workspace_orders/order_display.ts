import type { TextKey } from '@/core/texts/text_table'
import { isPending, type WorkspaceOrder } from '@/domain/workspace/workspace_order'

/** Returns the status that the user sees. While an order awaits payment, this depends on the state of the payment. */
export function displayStatus(order: WorkspaceOrder): string {
  if (!isPending(order)) return order.status
  switch (order.paymentState) {
    case 'AwaitingPayment':
      return 'Verifying'
    case 'RequiresReview':
      return 'RequiresReview'
    default:
      return order.status
  }
}

const statusLabels: ReadonlyMap<string, TextKey> = new Map([
  ['Succeeded', 'label.membership_activated'],
  ['Cancelled', 'label.order_cancelled_status'],
  ['Refunded', 'commerce.refunded'],
  ['Expired', 'label.payment_expired'],
  ['PendingPayment', 'label.payment_pending'],
  ['Failed', 'financial.status.Failed'],
  ['Verifying', 'workspace.payment.awaiting_confirmation'],
])

export const statusLabelOf = (status: string): TextKey =>
  statusLabels.get(status) ?? 'label.payment_under_review'

const periods: ReadonlyMap<number | null, TextKey> = new Map([
  [1, 'label.monthly'],
  [2, 'label.six_months'],
  [3, 'label.yearly'],
])

export const periodOf = ({ billingPeriod }: WorkspaceOrder): TextKey =>
  periods.get(billingPeriod) ?? 'workspace.payment.unknown_period'

/** Whole seconds until the order can no longer be paid; null when it has no deadline. */
export const secondsLeft = ({ expiresAtUtc }: WorkspaceOrder, now: number): number | null =>
  expiresAtUtc && Math.floor((expiresAtUtc.getTime() - now) / 1000)

/**
 * Whether the user can pay for the order. A payment page that exists already (`canResume`) can be opened again. A new
 * one is opened only if there is enough time left to pay on it.
 */
export function isPayable(order: WorkspaceOrder, now: number, canResume: boolean): boolean {
  if (!isPending(order) || order.paymentState === 'RequiresReview') return false
  const left = secondsLeft(order, now)
  const needed = order.minimumPaymentStartWindowSeconds ?? 0
  return canResume || (left !== null && needed > 0 && left >= needed)
}

import type { TextKey } from '@/core/texts/text_table'
import type { Translate } from '@/core/texts/translate'
import type { WorkoutOrder } from '@/domain/workout/orders/workout_order'

const statusTexts: ReadonlyMap<string, TextKey> = new Map([
  ['Succeeded', 'workout.order.payment_active'],
  ['PendingPayment', 'workout.order.payment_pending'],
  ['Expired', 'workout.order.payment_expired'],
  ['Cancelled', 'workout.order.payment_cancelled'],
  ['Refunded', 'commerce.refunded'],
  ['Verifying', 'workout.order.payment_verifying'],
  ['RequiresReview', 'workout.order.payment_review'],
])

export const orderStatusText = ({ status }: WorkoutOrder): TextKey =>
  statusTexts.get(status) ?? 'workout.order.payment_unknown'

/** What the athlete pays. */
export function describePrice(translate: Translate, { amount }: WorkoutOrder): string {
  if (amount === null) return translate.get('workout.order.payment_unknown')
  return amount === 0
    ? translate.get('label.free')
    : translate.get('wallet.money', { amount: Math.round(amount) })
}

/** Tells how the last attempt to pay has failed; null if it has not, or if the order was paid after all. */
export function failedAttemptText({ status, lastPaymentOutcome }: WorkoutOrder): TextKey | null {
  if (status === 'Succeeded') return null
  if (lastPaymentOutcome === 'Failed') return 'workout.filter.Failed'
  return lastPaymentOutcome === 'Cancelled' ? 'workout.filter.Cancelled' : null
}

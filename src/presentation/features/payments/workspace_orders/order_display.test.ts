import { expect, it } from 'vitest'
import { sampleOrder } from '@/domain/test/sample_workspaces'
import type { WorkspaceOrder } from '@/domain/workspace/workspace_order'
import { displayStatus, isPayable } from './order_display'

it.each([
  ['PendingPayment', null, 'PendingPayment'],
  ['PendingPayment', 'AwaitingPayment', 'Verifying'],
  ['PendingPayment', 'RequiresReview', 'RequiresReview'],
  ['PendingPayment', 'Failed', 'PendingPayment'],
  ['Cancelled', 'AwaitingPayment', 'Cancelled'],
])('an order that is %s and whose payment is %s is shown as %s', (status, paymentState, shown) => {
  expect(displayStatus(sampleOrder({ status, paymentState }))).toBe(shown)
})

it.each<[string, Partial<WorkspaceOrder>, secondsLeft: number, canResume: boolean, isPayable: boolean]>([
  ['with enough time left', {}, 60, false, true],
  ['with too little time left', {}, 59, false, false],
  ['with too little time left, but with a payment page', {}, 45, true, true],
  ['under review', { paymentState: 'RequiresReview' }, 90, true, false],
  ['that has expired', { status: 'Expired' }, 90, true, false],
  ['without a deadline', { expiresAtUtc: null }, 90, false, false],
  ['without a minimum time to start paying', { minimumPaymentStartWindowSeconds: null }, 90, false, false],
])('an order %s can be paid: $4', (_, changes, left, canResume, expected) => {
  expect(isPayable(sampleOrder(changes), 100_000 - left * 1000, canResume)).toBe(expected)
})

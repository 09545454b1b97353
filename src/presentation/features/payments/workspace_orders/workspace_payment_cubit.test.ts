import { expect, it } from 'vitest'
import { UnknownFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PaymentSnapshot, PaymentState } from '@/domain/payments/payment_snapshot'
import { samplePayment } from '@/domain/test/sample_payment'
import { sampleOrder } from '@/domain/test/sample_workspaces'
import type { WorkspaceOrder } from '@/domain/workspace/workspace_order'
import type { Notice } from '@/presentation/shared/notices/notice'
import { WorkspacePaymentCubit } from './workspace_payment_cubit'

const order = (requestId: string, status = 'PendingPayment', expiresAt = 1000) =>
  sampleOrder({ requestId, status, expiresAtUtc: new Date(expiresAt) })
const payment = (status: PaymentState): Result<PaymentSnapshot> => success(samplePayment({ status }))
const stays = () => true

/** Opens a list of orders. The service answers at once, but payments wait until the test answers them. */
function open(listed: WorkspaceOrder[]) {
  const service = { listed, payment: null as Result<PaymentSnapshot> | null, recovered: 0, lists: 0 }
  const paying: ((payment: Result<PaymentSnapshot>) => void)[] = []
  const cubit = new WorkspacePaymentCubit({
    accountId: 'me',
    orders: {
      getMyRequests: async () => {
        service.lists++
        return success(service.listed)
      },
      createPaymentIntent: async () => success('intent'),
      cancelRequest: async () => failed(new ValidationFailure('workspace.payment_in_progress')),
    },
    payments: {
      pay: () => new Promise((answer) => paying.push(answer)),
      recover: async () => {
        service.recovered++
        return service.payment ?? success(null)
      },
    },
    time: { now: () => 0 },
    onListed: () => {},
  })
  const notices: Notice[] = []
  cubit.effects.subscribe((notice) => notices.push(notice))
  return { cubit, service, paying, notices }
}

it('runs one action at a time for an order, reports its result unless a payment page opens, and reloads the list', async () => {
  const { cubit, service, paying, notices } = open([order('o1')])
  await cubit.load()
  const work = cubit.pay('o1', stays)
  await cubit.pay('o1', stays)
  await cubit.cancel('o1')
  expect([paying.length, [...cubit.state.busy]]).toEqual([1, ['o1']])
  service.listed = [order('o1', 'Succeeded')]
  paying[0]?.(payment('paid'))
  await work
  expect([notices, cubit.state.busy.size, cubit.state.items[0]?.status]).toEqual([
    [{ type: 'success', messageKey: 'commerce.payment.paid' }],
    0,
    'Succeeded',
  ])

  const refused = cubit.pay('o1', stays)
  paying[1]?.(failed(new ValidationFailure('workspace.payment_in_progress')))
  await refused
  const opened = cubit.pay('o1', stays)
  paying[2]?.(payment('awaitingGateway'))
  await opened
  const left = cubit.pay('o1', () => false)
  paying[3]?.(failed(new UnknownFailure()))
  await left
  await cubit.cancel('o1')
  const inProgress = { type: 'error', messageKey: 'workspace.payment_in_progress' }
  expect(notices.slice(1)).toEqual([inProgress, inProgress])
})

it('keeps checking while an order can change without the user', async () => {
  const { cubit, service } = open([order('o1'), order('o2', 'Cancelled')])
  await cubit.load()
  expect([cubit.isFollowing, service.recovered]).toEqual([false, 1])
  service.payment = payment('awaitingGateway')
  await cubit.load()
  expect([cubit.isFollowing, cubit.state.orders.map(cubit.canResume, cubit)]).toEqual([true, [true, false]])
  // The order is paid, but the membership has not begun yet.
  service.payment = payment('paid')
  await cubit.follow()
  expect(cubit.isFollowing).toBe(true)
  service.listed = [order('o1', 'Succeeded')]
  await cubit.follow()
  expect(cubit.isFollowing).toBe(false)

  // The order has expired, but the service still returns it as pending.
  const late = open([order('o1', 'PendingPayment', 0)])
  await late.cubit.load()
  expect(late.cubit.isFollowing).toBe(true)
})

it('keeps the status filter, even if no order has this status any more', async () => {
  const { cubit, service } = open([order('o1'), order('o2', 'Cancelled')])
  await cubit.load()
  cubit.filter('PendingPayment')
  expect(cubit.state.items.map(({ requestId }) => requestId)).toEqual(['o1'])
  service.listed = [order('o1', 'Succeeded')]
  await cubit.load()
  expect([cubit.state.query, cubit.state.items, cubit.state.orders.length]).toEqual(['PendingPayment', [], 1])
})

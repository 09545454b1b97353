import { expect, it } from 'vitest'
import { type Failure, NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PaymentSnapshot, PaymentState } from '@/domain/payments/payment_snapshot'
import { samplePayment } from '@/domain/test/sample_payment'
import type { OrderFilter, WorkoutOrder } from '@/domain/workout/orders/workout_order'
import type { Notice } from '@/presentation/shared/notices/notice'
import { WorkoutOrdersCubit } from './workout_orders_cubit'

const order = (id: string, status = 'PendingPayment'): WorkoutOrder => ({
  id,
  name: id,
  status,
  assignmentStatus: null,
  lastPaymentOutcome: null,
  amount: 1000,
  commissionAmount: null,
  coachNetAmount: null,
  canPay: true,
  canCancel: true,
  paymentReference: null,
  athleteId: null,
})

const payment = (status: PaymentState): Result<PaymentSnapshot> => success(samplePayment({ status }))
const stays = () => true

function open(listed: WorkoutOrder[], filter: Partial<OrderFilter> = {}) {
  const service = {
    listed,
    asked: [] as OrderFilter[],
    recovered: null as Result<PaymentSnapshot> | null,
    refusal: new ValidationFailure() as Failure,
  }
  const paying: ((payment: Result<PaymentSnapshot>) => void)[] = []
  const cubit = new WorkoutOrdersCubit({
    accountId: 'me',
    filter: { role: 'member', ...filter },
    orders: {
      list: async (asked) => {
        service.asked.push(asked)
        return success({ items: service.listed, next: null })
      },
      createPaymentIntent: async () => success('intent'),
      cancel: async () => failed(service.refusal),
    },
    payments: {
      pay: () => new Promise((answer) => paying.push(answer)),
      recover: async () => service.recovered ?? success(null),
    },
  })
  const notices: string[] = []
  cubit.effects.subscribe(({ messageKey }: Notice) => notices.push(messageKey))
  return { cubit, service, paying, notices }
}

it('pays an order only once at a time, and then shows its new status', async () => {
  const { cubit, service, paying, notices } = open([order('o1')])
  await cubit.load()
  const work = cubit.pay('o1', stays)
  await cubit.pay('o1', stays)
  expect([paying.length, [...cubit.state.busy]]).toEqual([1, ['o1']])
  service.listed = [order('o1', 'Succeeded')]
  paying[0]?.(payment('paid'))
  await work
  expect([notices, cubit.state.busy.size]).toEqual([['commerce.payment.paid'], 0])
  expect(cubit.list.state.items[0]?.status).toBe('Succeeded')
})

it('removes an order that no longer matches the filter', async () => {
  const { cubit, service, paying } = open([order('o1'), order('o2')], { status: 'PendingPayment' })
  await cubit.load()
  const work = cubit.pay('o2', stays)
  service.listed = [order('o1')]
  paying[0]?.(payment('paid'))
  await work
  expect(cubit.list.state.items.map(({ id }) => id)).toEqual(['o1'])
})

it('shows different messages for a refused cancellation and for a lost network', async () => {
  const { cubit, service, notices } = open([order('o1')])
  await cubit.cancel('o1')
  service.refusal = new NetworkFailure()
  await cubit.cancel('o1')
  expect(notices).toEqual(['workout.order.cancel_failed', 'errors.network'])
})

it.each<[string, Result<PaymentSnapshot> | null, returns: boolean, isExpecting: boolean]>([
  ['was never begun', null, false, false],
  ['was never begun, when the user comes back', null, true, true],
  ['has failed', payment('failed'), false, false],
  ['goes on', payment('awaitingGateway'), false, true],
])('knows whether to wait for a payment that %s', async (_, recovered, returns, isExpecting) => {
  const { cubit, service } = open([order('o1')])
  service.recovered = recovered
  await cubit.load()
  if (returns) await cubit.load()
  expect(cubit.state.isExpecting).toBe(isExpecting)
})

it('drops the filter by assignment when another athlete is chosen, but not when another status is', async () => {
  const { cubit, service } = open([], { role: 'mentor', assignmentId: 'a1', athleteId: 'sara' })
  await cubit.filterStatus('Succeeded')
  await cubit.filterStatus('Succeeded')
  await cubit.filterAthlete(null)
  expect(service.asked).toEqual([
    { role: 'mentor', assignmentId: 'a1', athleteId: 'sara', status: 'Succeeded' },
    { role: 'mentor', assignmentId: null, athleteId: null, status: 'Succeeded' },
  ])
})

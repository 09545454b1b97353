/*
 * Checks how a receipt refreshes its payment, what it reports to the user and how long it pauses
 * between checks. `open` collects each check in `looks`, where it waits until the test answers it,
 * and the clock stands at 0. Tests can therefore start a second refresh, or close the cubit, while
 * a check is still running.
 */
import { expect, it } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { samplePayment } from '@/domain/test/sample_payment'
import { PaymentReceiptCubit } from './payment_receipt_cubit'

const payment = (changes: Partial<PaymentSnapshot> = {}) =>
  samplePayment({ source: 'WorkspaceRequest', ...changes })

/** Opens a receipt whose checks of the payment wait until the test answers them. */
function open() {
  const looks: { asksGateway: boolean; answer: (payment: Result<PaymentSnapshot>) => void }[] = []
  const cubit = new PaymentReceiptCubit({
    check: ({ asksGateway }) => new Promise((answer) => looks.push({ asksGateway, answer })),
    asksGateway: false,
    time: { now: () => 0 },
  })
  return { cubit, looks }
}

it('runs one check at a time, and keeps the last known payment if a check fails', async () => {
  const { cubit, looks } = open()
  const first = cubit.refresh()
  // Resolves while the first check is still waiting. The request is neither run nor queued, even
  // though it asks the gateway: `looks` still holds one entry.
  await cubit.refresh({ asksGateway: true })
  expect(looks.map(({ asksGateway }) => asksGateway)).toEqual([false])
  looks[0]?.answer(success(payment()))
  await first

  const second = cubit.refresh({ asksGateway: true })
  looks[1]?.answer(failed(new NetworkFailure()))
  await second
  expect(cubit.state).toEqual({ payment: payment(), isLoading: false, failure: new NetworkFailure() })

  const late = cubit.refresh()
  // The answer that arrives after closing is dropped, so the status stays "awaitingGateway" and
  // does not become "paid".
  cubit.close()
  looks[2]?.answer(success(payment({ status: 'paid' })))
  await late
  expect(cubit.state.payment?.status).toBe('awaitingGateway')
})

it('reports that a payment is still in progress only after a check that the user has requested', async () => {
  const { cubit, looks } = open()
  const told: string[] = []
  cubit.effects.subscribe(({ messageKey }) => told.push(messageKey))
  const asked = cubit.checkNow()
  looks[0]?.answer(success(payment()))
  await asked
  expect(told).toEqual(['wallet.payment_checked_pending'])

  const look = cubit.refresh()
  // A check is already running, so this call returns without starting another one, and no second
  // notice follows.
  await cubit.checkNow()
  looks[1]?.answer(success(payment({ status: 'paid' })))
  await look
  expect(told).toHaveLength(1)
})

// As the clock stands at 0, the first number is also the distance in milliseconds. No time gives
// 10 seconds; a past or very near time gives 3 seconds, and a distant one 60. In between, the
// pause can be shorter than the distance: 7900 gives 7000.
it.each([
  [null, 10_000],
  [-5000, 3000],
  [1000, 3000],
  [7900, 7000],
  [300_000, 60_000],
])('when the service names %s as the time for the next check, pauses for %d ms', async (at, pause) => {
  const { cubit, looks } = open()
  const look = cubit.refresh()
  // Null is passed on as it is, because `new Date(null)` would mean the time 0 and not a missing
  // time.
  looks[0]?.answer(success(payment({ nextCheckAtUtc: at === null ? null : new Date(at) })))
  await look
  expect(cubit.pause()).toBe(pause)
})

import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import { athlete } from '../../people/first_people.ts'

/** An amount that another service wants to have paid for an order. Clients pay it by the name of the intent. */
export interface PaymentIntent {
  readonly userId: string
  readonly orderId: string
  /** What kind of order it is, for the user's list of transactions. */
  readonly source: string
  readonly amountRial: number
  /** In milliseconds since the epoch: no payment can be started later. */
  readonly expiresAt: number
}

type PaymentStatus = 'AwaitingGateway' | 'Paid' | 'Failed' | 'Cancelled' | 'Expired'

export interface Payment extends Omit<PaymentIntent, 'expiresAt'> {
  readonly id: string
  /** Part of the URL of the payment page. */
  readonly token: string
  readonly createdAt: number
  /** The status that the wallet service knows. It can be behind `result`. */
  status: PaymentStatus
  /** The outcome at the gateway, which counts from the time `at`. The wallet service is told at `toldAt`. */
  result: { status: PaymentStatus; at: number; toldAt: number } | null
  reference: string | null
}

type Place = Pick<Frame, 'state' | 'now'>

/** How long a payment page can be used. */
const gatewayTime = 15 * 60_000

const intentsIn = ({ state }: Place) => state.table<PaymentIntent>('payment_intents')
const paymentsIn = ({ state, now }: Place) => state.table<Payment>('payments', [firstTopUp(now())])
const keysIn = ({ state }: Place) => state.table<string>('payment_keys')

/** An earlier payment of the athlete, who has put money into the wallet: it has no order. */
function firstTopUp(now: number): [string, Payment] {
  const id = '6a1d0000-0000-4000-8000-000000000601'
  const createdAt = now - 50 * 24 * 3_600_000
  const status = 'Paid'
  const payment: Payment = {
    id,
    token: randomUUID(),
    userId: athlete.id,
    orderId: id,
    source: '',
    amountRial: 2_000_000,
    createdAt,
    status,
    result: { status, at: createdAt, toldAt: createdAt },
    reference: '400812760345',
  }
  return [id, payment]
}

/** Returns the intent's name, which clients get as `paymentIntent`. Refuses orders that are paid or being paid. */
export function createPaymentIntent(place: Place, intent: PaymentIntent): string {
  refuseSecondPayment(place, intent.orderId)
  const name = randomUUID()
  intentsIn(place).set(name, intent)
  return name
}

/** Returns the newest payment of an order, with its current status. */
export function paymentOf(place: Place, orderId: string): Payment | undefined {
  return [...paymentsIn(place).values()]
    .filter((payment) => payment.orderId === orderId)
    .map((payment) => bringUpToDate(place, payment))
    .at(-1)
}

/** Returns all payments of a user, including those that failed. */
export const paymentsOf = (place: Place, userId: string): Payment[] =>
  [...paymentsIn(place).values()]
    .filter((payment) => payment.userId === userId)
    .map((payment) => bringUpToDate(place, payment))

/** Whether a payment is in progress. Until it ends, its order can be neither cancelled nor paid in another way. */
export const isBeingPaid = (payment: Payment | undefined) => payment?.status === 'AwaitingGateway'

/** Creates a payment. A repeated key returns the payment that was created with it, whatever else the request says. */
export function createPayment(place: Place, userId: string, key: string, intentName: string): Payment {
  const known = paymentWithKey(place, userId, key)
  if (known) return known
  const intent = intentsIn(place).get(intentName)
  if (intent?.userId !== userId) throw new Refusal('payment.order_required', 422)
  if (intent.expiresAt <= place.now()) throw new Refusal('payment_intent_expiring', 409)
  refuseSecondPayment(place, intent.orderId)
  const { orderId, source, amountRial } = intent
  const payment: Payment = {
    id: randomUUID(),
    token: randomUUID(),
    userId,
    orderId,
    source,
    amountRial,
    createdAt: place.now(),
    status: 'AwaitingGateway',
    result: null,
    reference: null,
  }
  paymentsIn(place).set(payment.id, payment)
  keysIn(place).set(`${userId}/${key}`, payment.id)
  return payment
}

export function paymentWithKey(place: Place, userId: string, key: string): Payment | undefined {
  const payment = paymentsIn(place).get(keysIn(place).get(`${userId}/${key}`) ?? '')
  return payment && bringUpToDate(place, payment)
}

/** `asksGateway`: asks the gateway for the outcome, instead of waiting to be told. */
export function findPayment(place: Place, userId: string, id: string, { asksGateway = false } = {}): Payment {
  const payment = paymentsIn(place).get(id)
  if (payment?.userId !== userId) throw new Refusal('errors.not_found', 404)
  return bringUpToDate(place, payment, asksGateway)
}

export function paymentAtGateway(place: Place, token: string): Payment {
  const payment = [...paymentsIn(place).values()].find((one) => one.token === token)
  if (!payment) throw new Refusal('errors.not_found', 404)
  return bringUpToDate(place, payment)
}

/** Stores what the payer does on the payment page. Only the first action counts. */
export function settleAtGateway(
  place: Place,
  payment: Payment,
  status: PaymentStatus,
  /** In milliseconds: the outcome counts after `takes`, and `tellsAfter` later the gateway tells the wallet service. */
  { takes = 0, tellsAfter = 0 } = {},
): void {
  if (payment.status !== 'AwaitingGateway' || payment.result) return
  const at = place.now() + takes
  payment.result = { status, at, toldAt: at + tellsAfter }
  bringUpToDate(place, payment)
}

function bringUpToDate(place: Place, payment: Payment, asksGateway = false): Payment {
  const { result, createdAt } = payment
  if (payment.status !== 'AwaitingGateway') return payment
  if (result && place.now() >= (asksGateway ? result.at : result.toldAt)) {
    payment.status = result.status
    // If the wallet service asks the gateway, it knows the outcome before it would have been told.
    result.toldAt = Math.min(result.toldAt, place.now())
    if (result.status === 'Paid') payment.reference = payment.id.replace(/\D/g, '').slice(0, 12)
  } else if (!result && place.now() >= createdAt + gatewayTime) payment.status = 'Expired'
  return payment
}

function refuseSecondPayment(place: Place, orderId: string): void {
  const payment = paymentOf(place, orderId)
  if (isBeingPaid(payment)) throw new Refusal('payment_in_progress', 409)
  if (payment?.status === 'Paid') throw new Refusal('payment_already_exists', 409)
}

import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import { athlete } from '../../people/first_people.ts'

/** What an order's own service wants to have paid. It hands its client the intent's name, and sees what came of it. */
export interface PaymentIntent {
  readonly userId: string
  readonly orderId: string
  /** What kind of order it is, for the user's list of transactions. */
  readonly source: string
  readonly amountRial: number
  /** Milliseconds since the epoch: nobody can begin to pay later. */
  readonly expiresAt: number
}

type PaymentStatus = 'AwaitingGateway' | 'Paid' | 'Failed' | 'Cancelled' | 'Expired'

export interface Payment extends Omit<PaymentIntent, 'expiresAt'> {
  readonly id: string
  /** Names its page at the gateway. */
  readonly token: string
  readonly createdAt: number
  /** As the wallet service knows it. */
  status: PaymentStatus
  /** What has happened at the gateway, and from when on; the service may hear of it later. */
  result: { status: PaymentStatus; at: number; toldAt: number } | null
  reference: string | null
}

type Place = Pick<Frame, 'state' | 'now'>

/** How long a gateway's page can be paid on. */
const gatewayTime = 15 * 60_000

const intentsIn = ({ state }: Place) => state.table<PaymentIntent>('payment_intents')
const paymentsIn = ({ state, now }: Place) => state.table<Payment>('payments', [firstTopUp(now())])
const keysIn = ({ state }: Place) => state.table<string>('payment_keys')

/** The athlete has once put money into the wallet: a payment without an order. */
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

/** The text that the order's service answers as `paymentIntent`. Refused while the order is being paid, or is paid. */
export function createPaymentIntent(place: Place, intent: PaymentIntent): string {
  refuseSecondPayment(place, intent.orderId)
  const name = randomUUID()
  intentsIn(place).set(name, intent)
  return name
}

/** The newest payment of an order, as the wallet service knows it by now. */
export function paymentOf(place: Place, orderId: string): Payment | undefined {
  return [...paymentsIn(place).values()]
    .filter((payment) => payment.orderId === orderId)
    .map((payment) => bringUpToDate(place, payment))
    .at(-1)
}

/** Everything that the user has paid or tried to pay. */
export const paymentsOf = (place: Place, userId: string): Payment[] =>
  [...paymentsIn(place).values()]
    .filter((payment) => payment.userId === userId)
    .map((payment) => bringUpToDate(place, payment))

/** Somebody pays it just now: it can be neither cancelled nor paid otherwise. */
export const isBeingPaid = (payment: Payment | undefined) => payment?.status === 'AwaitingGateway'

/** A repeated key answers the payment that it has made, whatever is asked this time. */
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

/** `asksGateway`: the service need not be told, it looks there. */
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

/** What the payer does on the gateway's page; only the first time counts. */
export function settleAtGateway(
  place: Place,
  payment: Payment,
  status: PaymentStatus,
  /** In milliseconds: until the money has moved, and until the gateway tells the service unasked. */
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
    // Whoever asked has told it earlier.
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

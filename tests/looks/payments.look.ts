/*
 * Takes a phone, signed in as the athlete, to the list of orders and from there to the payment
 * page and its receipts. The entries of screens share atOrders, which signs in before it opens the
 * list. The receipt entries then pass the name of a gateway button to payAtGateway and wait for
 * the words of that outcome, so a look is reached when the app has shown its result.
 */
import { athlete } from '../../local_services/people/first_people'
import { openOrders, payAtGateway } from '../phone/pay'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const atOrders = async (phone: Phone) => {
  await signIn(phone, athlete)
  await openOrders(phone)
}

/** Orders in unusual states. */
const rareOrders = [
  { paymentState: 'RequiresReview', canCancel: false },
  { paymentState: 'Failed', finalAmount: 123_456_789, billingPeriod: 3 },
  { expiresAtUtc: new Date(0).toISOString(), billingPeriod: 9, items: [] },
].map((order, index) => ({
  requestId: `order ${index}`,
  status: 'PendingPayment',
  finalAmount: 480_000,
  billingPeriod: 2,
  canCancel: true,
  minimumPaymentStartWindowSeconds: 60,
  expiresAtUtc: new Date(Date.now() + 3_600_000).toISOString(),
  items: [{ categoryName: 'بدنسازی' }, { categoryName: 'آمادگی جسمانی' }],
  ...order,
}))

export const screens: Screens = {
  orders: atOrders,
  orders_rare: async (phone) => {
    const path = '*/WorkspaceRequests/My'
    // Ordered before atOrders, so that the list is answered this way from its first request. In
    // rareOrders the spread comes last and replaces the defaults: the second order costs
    // 123,456,789 instead of 480,000 but keeps canCancel true, while the third expired in 1970 and
    // has no items.
    phone.services.faults.order({ method: 'GET', path, times: 99, answer: { status: 200, body: rareOrders } })
    await atOrders(phone)
  },
  payment_page: async (phone) => {
    await atOrders(phone)
    await phone.tap('label.continue_payment')
    // Refuse is a literal name, not a key of the phone's words.
    await phone.page.getByRole('button', { name: 'Refuse' }).waitFor()
  },
  receipt_paid: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Pay')
    await phone.see('commerce.payment.paid')
  },
  receipt_refused: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Refuse')
    await phone.see('commerce.payment.cancelled')
  },
  receipt_waiting: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Pay, confirmed 20 seconds later')
    await phone.see('commerce.payment.awaitingGateway')
  },
}

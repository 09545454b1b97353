/*
 * Serves a signed-in user's membership orders over HTTP: listing them, counting the open ones,
 * starting a payment and cancelling. The list and the count read the user's orders directly, while
 * payment and cancellation first pass through `find`, which refuses an order that is missing,
 * being paid or no longer pending. Payments are looked up by order id on each request, so what a
 * client sees combines the order's own status with that of its payment.
 */
import { fields } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, type Service } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { createPaymentIntent, isBeingPaid, type Payment, paymentOf } from '../wallet/payment.ts'
import { type Order, ordersOf } from './order.ts'

/** The orders of memberships, which users can pay or cancel. */
export const workspaceOrders: Service = {
  path: '/workspace/api',
  start(http, frame) {
    const { signedIn } = frame
    // The order of the checks decides the error. An id that is not among the user's own orders
    // gives 404, even if another user has it. A payment under way is reported before the status is
    // judged, and what passes both checks is a pending order.
    const find = (userId: string, id: string) => {
      const order = ordersOf(frame, userId).find((own) => own.id === id)
      if (!order) throw new Refusal('errors.not_found', 404)
      const payment = paymentOf(frame, id)
      // An order can be paid and still have the status `PendingPayment`. It counts as in progress
      // here, so it can neither be paid twice nor cancelled.
      if (isBeingPaid(payment) || (order.status === 'PendingPayment' && payment?.status === 'Paid'))
        throw new Refusal('workspace.payment_in_progress', 409)
      if (order.status !== 'PendingPayment') throw new Refusal('workspace.request_expired', 409)
      return order
    }

    http.get('/WorkspaceRequests/My', signedIn, (c) => {
      // Only the exact value `en` selects English; `en-US` or a missing header gives Persian.
      const language = c.req.header('accept-language') === 'en' ? 'en' : 'fa'
      const orders = ordersOf(frame, c.var.session.userId)
      return c.json({ data: orders.map((order) => describe(order, paymentOf(frame, order.id), language)) })
    })

    http.get('/WorkspaceRequests/My/open-count', signedIn, (c) => {
      const open = ordersOf(frame, c.var.session.userId).filter(({ status }) => status === 'PendingPayment')
      return c.json({ data: { count: open.length } })
    })

    http.post('/WorkspaceRequests/:id/payment-intent', signedIn, (c) => {
      readBody(c, fields({}))
      const { id, userId, finalAmount, expiresAt } = find(c.var.session.userId, c.req.param('id'))
      // Orders are priced in IRT and payments in IRR, at ten to one: a final amount of 250,000
      // becomes 2,500,000.
      const amountRial = finalAmount * 10
      const intent = { userId, orderId: id, source: 'WorkspaceRequest', amountRial, expiresAt }
      return c.json({
        data: {
          requestId: id,
          paymentIntent: createPaymentIntent(frame, intent),
          amount: amountRial,
          currency: 'IRR',
          expiresAtUtc: new Date(expiresAt).toISOString(),
        },
      })
    })

    http.post('/WorkspaceRequests/:id/cancel', signedIn, (c) => {
      // Sets the status on the very object that `find` returns. With that status, `find` refuses a
      // later payment or cancellation.
      find(c.var.session.userId, c.req.param('id')).status = 'Cancelled'
      return c.body(null, 204)
    })

    // The handlers above can use this constant because they run only after `start` has finished.
    // `canCancel` has to agree with the checks in `find`, or clients would offer a cancellation
    // that is refused. The final amount is split evenly and without rounding: 100 for three sports
    // gives 33.33… each.
    const describe = (order: Order, payment: Payment | undefined, language: 'fa' | 'en') => {
      const isPending = order.status === 'PendingPayment'
      return {
        requestId: order.id,
        role: order.role,
        billingPeriod: order.billingPeriod,
        originalAmount: order.originalAmount,
        finalAmount: order.finalAmount,
        currency: 'IRT',
        currencyLabel: 'IRT',
        status: order.status,
        paymentState: isPending && payment ? paymentStates[payment.status] : null,
        paymentReference: payment?.id.replaceAll('-', '') ?? null,
        canCancel: isPending && payment?.status !== 'Paid' && !isBeingPaid(payment),
        minimumPaymentStartWindowSeconds: 60,
        finalizedAtUtc: null,
        expiresAtUtc: new Date(order.expiresAt).toISOString(),
        items: order.sportIds.map((categoryId) => ({
          categoryId,
          categoryName: sports.find(({ id }) => id === categoryId)?.name[language] ?? '',
          finalPrice: order.finalAmount / order.sportIds.length,
        })),
      }
    }
  },
}

/** The payment's status as a pending order shows it. A paid order still waits for its memberships. */
const paymentStates = {
  AwaitingGateway: 'AwaitingPayment',
  Paid: 'AwaitingPayment',
  Failed: 'Failed',
  Cancelled: 'Cancelled',
  Expired: 'Failed',
} satisfies Record<Payment['status'], string>

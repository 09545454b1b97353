/*
 * Derives orders from assignments and their payments instead of storing them as records of their
 * own. orderOf works out the status, the amounts and the permitted actions for one viewer, and the
 * routes rely on its answer to list, pay or cancel. Paying goes through the wallet's payment
 * intent, while cancelling writes a cancellation into the assignment, which the next call of
 * orderOf then sees. Both actions start with toPay, which admits nobody but the athlete of the
 * assignment.
 */
import { fields, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { readQuery, type Service } from '../../frame/service.ts'
import { createPaymentIntent, isBeingPaid, paymentOf } from '../wallet/payment.ts'
import { type Assignment, assignmentsIn, isSelfAssigned, type Place, statusOf } from './assignment.ts'
import { prices } from './assignments.ts'
import { behindCursor, pageBehind } from './pages.ts'

/**
 * Half an hour in milliseconds, 1,800,000, counted from the request that asks for the intent.
 */
const intentTime = 30 * 60_000

/** The order of a free program, which can be neither paid nor cancelled. */
const free = {
  status: 'Succeeded',
  lastPaymentOutcome: null,
  commissionAmount: null,
  coachNetAmount: null,
  canPay: false,
  canCancel: false,
  paymentReference: null,
}

/** Returns the order of an assignment as the athlete or the coach sees it; null if both are the same person. */
export function orderOf(place: Place, assignment: Assignment, viewerId: string) {
  const { id, orderId, name, athleteId, amount, cancellation } = assignment
  if (isSelfAssigned(assignment)) return null
  const shown = { name, athleteId, amount, assignmentStatus: statusOf(place, assignment) }
  // A free program has no order id, so the id of the assignment takes its place. Lists need some
  // id here, because pageBehind uses it for the cursor.
  if (orderId === null) return { ...shown, ...free, id }
  // There is no payment until the athlete first tries to pay, so the conditions below must also
  // work with undefined.
  const payment = paymentOf(place, orderId)
  const isPaid = payment?.status === 'Paid'
  // A failed attempt does not close the order; just a completed payment or a cancellation does.
  const isOpen = !isPaid && cancellation === null
  // True if the last attempt has ended without success. Only then is there an outcome to report
  // next to the status.
  const isSettled = payment !== undefined && !isPaid && !isBeingPaid(payment)
  // The commission is rounded, raised to at least 1 and capped at the amount. If the rate were 10
  // percent, an amount of 250 would give 25 and leave the coach 225. An amount of 4 would round
  // 0.4 down to 0, so 1 is taken and 3 remain. The cap keeps the coach's share from falling below
  // zero.
  const commissionAmount = Math.min(
    amount,
    Math.max(1, Math.round((amount * prices.commissionRatePercent) / 100)),
  )
  /** The payer has finished, but the wallet service has not been told yet. */
  const isChecked = isBeingPaid(payment) && payment?.result !== null
  const isBuyer = viewerId === athleteId
  // The order of the cases matters: a payment outranks a cancellation, and both outrank an attempt
  // that is under way. During such an attempt canPay stays true while canCancel turns false, so
  // the athlete can go on paying but cannot withdraw. The coach sees the commission and the net
  // amount, the athlete gets null for both.
  return {
    ...shown,
    id: orderId,
    status: isPaid ? 'Succeeded' : !isOpen ? 'Cancelled' : isChecked ? 'Verifying' : 'PendingPayment',
    lastPaymentOutcome: isSettled ? (payment.status === 'Cancelled' ? 'Cancelled' : 'Failed') : null,
    commissionAmount: isBuyer ? null : commissionAmount,
    coachNetAmount: isBuyer ? null : amount - commissionAmount,
    canPay: isBuyer && isOpen,
    canCancel: isBuyer && isOpen && !isBeingPaid(payment),
    paymentReference: payment?.reference ?? null,
  }
}

/** The orders for assigned programs, which athletes can pay or cancel. */
export const orders: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = assignmentsIn(state)

    /** Returns the assignment of an order, but only to the athlete who has to pay it. */
    const toPay = (userId: string, orderId: string | undefined): Assignment => {
      // Free programs cannot be reached this way, since their orderId is null and a path parameter
      // never is.
      const assignment = found([...all.values()].find((one) => one.orderId === orderId))
      if (assignment.athleteId !== userId) throw new Refusal('errors.forbidden', 403)
      return assignment
    }

    http.get('/Workouts/orders/page', signedIn, (c) => {
      const { scope, categoryId, assignmentId, athleteId, status, cursor } = readQuery(
        c,
        fields({
          scope: oneOf('member', 'mentor'),
          ...behindCursor,
          categoryId: optional(uuid),
          assignmentId: optional(uuid),
          athleteId: optional(uuid),
          status: optional(text),
        }),
      )
      const { userId } = c.var.session
      // The member scope lists what the user has to pay, the mentor scope what the user has
      // assigned. Self-assigned programs drop out where orderOf returns null. The status can be
      // filtered only after that step, because it is computed there and not stored.
      const shown = [...all.values()]
        .filter(
          (one) =>
            (scope === 'member' ? one.athleteId : one.coachId) === userId &&
            (categoryId === undefined || one.categoryId === categoryId) &&
            (assignmentId === undefined || one.id === assignmentId) &&
            (athleteId === undefined || one.athleteId === athleteId),
        )
        .toSorted((one, other) => other.createdAt - one.createdAt)
        .flatMap((assignment) => orderOf(frame, assignment, userId) ?? [])
        // The filter also matches the last attempt to pay, because an order stays open when an attempt fails.
        .filter((one) => status === undefined || [one.status, one.lastPaymentOutcome].includes(status))
      return c.json(pageBehind(shown, cursor))
    })

    http.post('/Workouts/orders/:orderId/payment-intent', signedIn, (c) => {
      const { userId } = c.var.session
      const assignment = toPay(userId, c.req.param('orderId'))
      const order = found(orderOf(frame, assignment, userId) ?? undefined)
      if (order.status === 'Cancelled') throw new Refusal('workspace.request_expired', 409)
      // The wallet gets ten times the amount of the order, so 250,000 is sent as 2,500,000 rial.
      const paymentIntent = createPaymentIntent(frame, {
        userId,
        orderId: order.id,
        source: 'WorkoutProgram',
        amountRial: order.amount * 10,
        expiresAt: now() + intentTime,
      })
      return c.json({ paymentIntent })
    })

    http.post('/Workouts/orders/:orderId/cancel', signedIn, (c) => {
      const { userId } = c.var.session
      const assignment = toPay(userId, c.req.param('orderId'))
      const order = found(orderOf(frame, assignment, userId) ?? undefined)
      // Cancelling twice succeeds both times, and the first cancellation keeps its time.
      if (order.status === 'Cancelled') return c.body(null, 204)
      // The caller is the buyer and the order is not cancelled at this point, so canCancel is
      // false just for an order that is paid or being paid.
      if (!order.canCancel) throw new Refusal('workspace.payment_in_progress', 409)
      assignment.cancellation = { reason: '', userId, at: now() }
      return c.body(null, 204)
    })
  },
}

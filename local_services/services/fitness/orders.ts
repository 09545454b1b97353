import { fields, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { readQuery, type Service } from '../../frame/service.ts'
import { createPaymentIntent, isBeingPaid, paymentOf } from '../wallet/payment.ts'
import { type Assignment, assignmentsIn, type Place, statusOf } from './assignment.ts'
import { prices } from './assignments.ts'
import { behindCursor, pageBehind } from './pages.ts'

const intentTime = 30 * 60_000

/** What an athlete has to pay for an assignment, as both sides see it; nothing for one that is free. */
export function orderOf(place: Place, assignment: Assignment) {
  const { orderId, amount, cancellation } = assignment
  if (orderId === null) return null
  const payment = paymentOf(place, orderId)
  const isPaid = payment?.status === 'Paid'
  const isOpen = !isPaid && cancellation === null
  const isSettled = payment !== undefined && !isPaid && !isBeingPaid(payment)
  const commissionAmount = Math.min(
    amount,
    Math.max(1, Math.round((amount * prices.commissionRatePercent) / 100)),
  )
  return {
    id: orderId,
    name: assignment.name,
    athleteId: assignment.athleteId,
    status: isPaid ? 'Succeeded' : !isOpen ? 'Cancelled' : payment?.result ? 'Verifying' : 'PendingPayment',
    assignmentStatus: statusOf(place, assignment),
    lastPaymentOutcome: isSettled ? (payment.status === 'Cancelled' ? 'Cancelled' : 'Failed') : null,
    amount,
    commissionAmount,
    coachNetAmount: amount - commissionAmount,
    canPay: isOpen,
    canCancel: isOpen && !isBeingPaid(payment),
    paymentReference: payment?.reference ?? null,
  }
}

/** Assignments that cost something are orders until the athlete has paid or given them up. */
export const orders: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = assignmentsIn(state)

    /** The assignment whose order the athlete may still pay or give up. */
    const toPay = (userId: string, orderId: string | undefined): Assignment => {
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
      const shown = [...all.values()]
        .filter(
          (one) =>
            (scope === 'member' ? one.athleteId : one.coachId) === userId &&
            (categoryId === undefined || one.categoryId === categoryId) &&
            (assignmentId === undefined || one.id === assignmentId) &&
            (athleteId === undefined || one.athleteId === athleteId),
        )
        .toSorted((one, other) => other.createdAt - one.createdAt)
        .flatMap((assignment) => orderOf(frame, assignment) ?? [])
        // An attempt can fail and the order still be open; coaches look for both.
        .filter((one) => status === undefined || [one.status, one.lastPaymentOutcome].includes(status))
      return c.json(pageBehind(shown, cursor))
    })

    http.post('/Workouts/orders/:orderId/payment-intent', signedIn, (c) => {
      const { userId } = c.var.session
      const assignment = toPay(userId, c.req.param('orderId'))
      const order = found(orderOf(frame, assignment) ?? undefined)
      if (order.status === 'Cancelled') throw new Refusal('workspace.request_expired', 409)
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
      const order = found(orderOf(frame, assignment) ?? undefined)
      if (order.status === 'Cancelled') return c.body(null, 204)
      if (!order.canCancel) throw new Refusal('workspace.payment_in_progress', 409)
      assignment.cancellation = { reason: '', userId, at: now() }
      return c.body(null, 204)
    })
  },
}

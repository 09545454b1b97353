import type { Frame } from '../../frame/service.ts'
import { athlete } from '../../people/first_people.ts'
import { bodybuilding, sports } from '../../people/sports.ts'
import { isBeingPaid, paymentOf } from '../wallet/payment.ts'
import { extendMembership, type Role, roles } from './memberships.ts'

type World = Pick<Frame, 'state' | 'now'>

export const monthsOf = { 1: 1, 2: 6, 3: 12 } as const
export type BillingPeriod = keyof typeof monthsOf

/** An order of memberships. Amounts are in toman. */
export interface Order {
  id: string
  userId: string
  role: Role
  sportIds: string[]
  billingPeriod: BillingPeriod
  originalAmount: number
  finalAmount: number
  status: 'PendingPayment' | 'Succeeded' | 'Cancelled' | 'Refunded' | 'Expired' | 'Failed'
  /** Milliseconds since the epoch. */
  createdAt: number
  expiresAt: number
}

/** In milliseconds: from the payment to the beginning of the memberships. */
const accessTakes = 4000
const minute = 60_000

/** The orders that the athlete has from the start, with every status that there is. */
function firstOrders(now: number): [string, Order][] {
  const [, lifting = bodybuilding, , running = bodybuilding, swimming = bodybuilding] = sports
  const states = [
    ['PendingPayment', running.id, 480_000],
    ['Expired', running.id, 480_000],
    ['Cancelled', lifting.id, 95_000],
    ['Refunded', lifting.id, 95_000],
    ['Failed', swimming.id, 120_000],
    ['Succeeded', swimming.id, 120_000],
    ['Succeeded', bodybuilding.id, 1_150_000],
  ] as const
  return states.map(([status, sportId, amount], index) => {
    const id = `6a1d0000-0000-4000-8000-00000000030${index}`
    const createdAt = now - index * 40 * 24 * 60 * minute
    const order: Order = {
      id,
      userId: athlete.id,
      role: roles.member,
      sportIds: [sportId],
      billingPeriod: amount > 1_000_000 ? 3 : 1,
      originalAmount: amount,
      finalAmount: amount,
      status,
      createdAt,
      expiresAt: createdAt + 30 * minute,
    }
    return [id, order]
  })
}

export function ordersOf(world: World, userId: string): Order[] {
  return [...ordersIn(world).values()]
    .filter((order) => order.userId === userId)
    .map((order) => bringUpToDate(world, order))
    .sort((one, other) => other.createdAt - one.createdAt)
}

export const ordersIn = ({ state, now }: World) => state.table<Order>('workspace_orders', firstOrders(now()))

/** Begins the memberships of an order that is paid, and lets an order expire that was not paid in time. */
function bringUpToDate(world: World, order: Order): Order {
  if (order.status !== 'PendingPayment') return order
  const payment = paymentOf(world, order.id)
  if (payment?.status === 'Paid') {
    if (world.now() < (payment.result?.toldAt ?? 0) + accessTakes) return order
    order.status = 'Succeeded'
    for (const sportId of order.sportIds)
      extendMembership(world, order.userId, {
        sportId,
        role: order.role,
        months: monthsOf[order.billingPeriod],
      })
  } else if (!isBeingPaid(payment) && world.now() >= order.expiresAt) order.status = 'Expired'
  return order
}

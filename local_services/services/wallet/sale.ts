/*
 * Works out what a coach has earned from sales of training programs. `salesOf` joins stored sales
 * with those derived from paid assignments, and the two balances add up the net amounts on either
 * side of the release time. No balance is stored, so each call calculates afresh. Reading can also
 * write: a purchase by the friend that has become due is added to the table on the way.
 */
import { randomUUID } from 'node:crypto'
import type { Frame } from '../../frame/service.ts'
import { coach, friend } from '../../people/first_people.ts'
import { bodybuilding, sports } from '../../people/sports.ts'
import { assignmentsIn } from '../fitness/assignment.ts'
import { membershipsOf, roles } from '../workspace/memberships.ts'
import { paymentOf } from './payment.ts'

/** A training program that an athlete has paid for. */
export interface Sale {
  orderId: string
  coachId: string
  categoryId: string
  assignmentId: string
  grossRial: number
  /** In milliseconds since the epoch. The earnings can be withdrawn from `releasedAt` on. */
  soldAt: number
  releasedAt: number
}

type Place = Pick<Frame, 'state' | 'now'>

const hour = 3_600_000
/**
 * Seven days, for the first sales and for paid assignments.
 */
const held = 7 * 24 * hour

/** In milliseconds. The friend (Mina) buys a program from every new coach, and these earnings are released early. */
const minaBuysAfter = 5_000
const minaIsReleasedAfter = 5_000

const commissionPercent = 10

/**
 * Rounded to whole rial. The net amount is the remainder, so both parts add up to the gross:
 * 6,500,000 gives 650,000 and 5,850,000.
 */
export const commissionOf = ({ grossRial }: Sale): number => Math.round((grossRial * commissionPercent) / 100)
const netOf = (sale: Sale): number => sale.grossRial - commissionOf(sale)

/** The coach's sales of the last half year. */
function firstSales(now: number): [string, Sale][] {
  const [, , fitness = bodybuilding] = sports
  return Array.from({ length: 240 }, (_, index) => {
    const orderId = `6a1d0000-0000-4000-8000-000000001${String(index).padStart(3, '0')}`
    // From 2 hours ago back to 4,065 hours ago. Those with an index up to 9 are younger than seven
    // days and so start out pending.
    const soldAt = now - (index * 17 + 2) * hour
    // The price runs through twelve steps from 3,000,000 to 8,500,000 rial; index 1 gives (300 + 7
    // * 50) * 10,000 = 6,500,000.
    const sale: Sale = {
      orderId,
      coachId: coach.id,
      categoryId: index < 20 && index % 3 === 0 ? fitness.id : bodybuilding.id,
      assignmentId: orderId,
      grossRial: (300 + ((index * 7) % 12) * 50) * 10_000,
      soldAt,
      releasedAt: soldAt + held,
    }
    return [orderId, sale]
  })
}

/** What a coach has sold, newest first. */
export function salesOf(place: Place, coachId: string): Sale[] {
  const { state, now } = place
  const sales = state.table<Sale>('sales', firstSales(now()))
  for (const { role, sportId, activatedAt } of membershipsOf(place, coachId)) {
    const soldAt = activatedAt + minaBuysAfter
    // One key for each coach and sport, so extending a membership leads to no second purchase.
    const name = `${friend.id}/${coachId}/${sportId}`
    const isNew = role === roles.mentor && coachId !== coach.id && coachId !== friend.id && !sales.has(name)
    // A purchase that is not due yet is left to a later call. Its time comes from the activation,
    // so it does not depend on when that call happens.
    if (!isNew || soldAt > now()) continue
    sales.set(name, {
      orderId: randomUUID(),
      coachId,
      categoryId: sportId,
      assignmentId: randomUUID(),
      grossRial: 6_500_000,
      soldAt,
      releasedAt: soldAt + minaIsReleasedAfter,
    })
  }
  const programs = [...assignmentsIn(state).values()].flatMap((assignment): Sale[] => {
    const payment = assignment.orderId === null ? undefined : paymentOf(place, assignment.orderId)
    if (assignment.coachId !== coachId || payment?.status !== 'Paid') return []
    // The seven days run from the payment's result or, without one, from the moment of the call.
    const soldAt = payment.result?.toldAt ?? now()
    return [
      {
        orderId: payment.orderId,
        coachId,
        categoryId: assignment.categoryId,
        assignmentId: assignment.id,
        grossRial: payment.amountRial,
        soldAt,
        releasedAt: soldAt + held,
      },
    ]
  })
  // The table holds the sales of several coaches, so they still have to be filtered.
  return [...sales.values(), ...programs]
    .filter((sale) => sale.coachId === coachId)
    .sort((one, other) => other.soldAt - one.soldAt)
}

const sumOf = (sales: Sale[]) => sales.reduce((total, sale) => total + netOf(sale), 0)

/** Returns the coach's released earnings in rial. Withdrawals are not subtracted. */
export const availableOf = (place: Place, coachId: string): number =>
  sumOf(salesOf(place, coachId).filter(({ releasedAt }) => releasedAt <= place.now()))

/**
 * The counterpart of `availableOf`: a sale released at exactly this moment is no longer pending.
 */
export const pendingOf = (place: Place, coachId: string): number =>
  sumOf(salesOf(place, coachId).filter(({ releasedAt }) => releasedAt > place.now()))

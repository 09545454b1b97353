/*
 * Prices memberships and turns an agreed price into an order. A preview stores the choices and the
 * resulting amount under a quote token. Ordering calculates the price again and goes on only if
 * the token belongs to the user, has not expired and stands for the same terms. An order that
 * costs nothing begins its memberships at once; others wait for their payment, which `order.ts`
 * follows up.
 */
import { randomUUID } from 'node:crypto'
import { fields, list, nullable, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { once } from '../../frame/once.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, type Service } from '../../frame/service.ts'
import { allSports, type Sport, sports } from '../../people/sports.ts'
import { extendMembership, membershipsOf, type Role, roles } from './memberships.ts'
import { type BillingPeriod, monthsOf, type Order, ordersIn, ordersOf } from './order.ts'

const minute = 60_000
/**
 * A quote can be ordered for ten minutes. The order then gets its own thirty minutes for the
 * payment.
 */
const quoteTime = 10 * minute
const paymentTime = 30 * minute

/** In toman, for a month in one group of sports. */
const monthlyPrices = { [roles.member]: 95_000, [roles.mentor]: 240_000 }
/** The part of the price that users pay for each billing period: longer ones are cheaper. */
const shareOf = { 1: 1, 2: 0.9, 3: 0.8 } satisfies Record<BillingPeriod, number>
/** Discount codes, with the part of the price that is left. */
const discounts: Record<string, number> = { SALAM: 0.8, HEDIYE: 0 }

/**
 * Both routes read this shape. The token is optional because a preview has none yet.
 */
const choice = fields({
  rootCategoryId: oneOf(allSports.id),
  selectedCategoryIds: list(uuid),
  role: oneOf(roles.member, roles.mentor),
  billingPeriod: oneOf(1, 2, 3),
  discountCode: nullable(text),
  expectedQuoteToken: optional(text),
  idempotencyKey: uuid,
})

/** The choices that determine the price. */
type Wanted = Omit<ReturnType<typeof choice>, 'expectedQuoteToken' | 'idempotencyKey'>

interface Quote {
  userId: string
  /** The choices and the price that they lead to, as JSON. */
  terms: string
  expiresAt: number
}

/** Prices of memberships, and orders for them. */
export const ordering: Service = {
  path: '/workspace/api',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const quotes = state.table<Quote>('workspace_quotes')

    const priceOf = (userId: string, wanted: Wanted) => {
      const { role, billingPeriod, discountCode } = wanted
      const chosen = sports.filter(({ id }) => wanted.selectedCategoryIds.includes(id))
      // The lengths differ if an id is unknown or given twice: the same sport twice finds one
      // sport for two ids.
      if (chosen.length === 0 || chosen.length !== wanted.selectedCategoryIds.length)
        throw new Refusal('workspace.invalid_selection')
      // Only active memberships in the same role count, so a member still pays to become a coach.
      const owned = membershipsOf(frame, userId).filter((own) => own.role === role && own.periodEnd > now())
      // Refused only if the user already has every chosen sport; a partly owned choice goes on.
      if (chosen.every(({ id }) => owned.some(({ sportId }) => sportId === id)))
        throw new Refusal('workspace.already_owned', 409)
      const left = discountCode === null ? 1 : discounts[discountCode.toUpperCase()]
      // Compared with undefined because 0 is a valid share, which makes the order free.
      if (left === undefined) throw new Refusal('discount.invalid_code')

      // For one group and the whole period: a member with billing period 2 pays 95,000 * 6 * 0.9 =
      // 513,000.
      const full = monthlyPrices[role] * monthsOf[billingPeriod] * shareOf[billingPeriod]
      // A group is charged once, on its first chosen sport, and not at all if a membership already
      // covers it. Two sports of one group and one of another, for a month as a member, cost
      // 95,000 + 0 + 95,000 = 190,000.
      const charged = new Set<string>()
      const items = chosen.map((sport) => {
        const coveredUntil = coverage(sport, owned)
        const isCharged = coveredUntil === null && !charged.has(sport.group.id)
        if (isCharged) charged.add(sport.group.id)
        return { sport, coveredUntil, price: isCharged ? full : 0 }
      })
      const originalAmount = items.reduce((sum, { price }) => sum + price, 0)
      // The discount applies to the sum: 190,000 with a share of 0.8 leaves 152,000.
      return { items, originalAmount, finalAmount: Math.round(originalAmount * left), left }
    }

    // Compared as text, so the same sports in another order are different terms. The root category
    // is left out because only one value is accepted for it.
    const termsOf = ({ selectedCategoryIds, role, billingPeriod, discountCode }: Wanted, amount: number) =>
      JSON.stringify([selectedCategoryIds, role, billingPeriod, discountCode, amount])

    http.post('/WorkspaceRequests/PreviewPricing', signedIn, (c) => {
      const { userId } = c.var.session
      const wanted = readBody(c, choice)
      const { items, originalAmount, finalAmount, left } = priceOf(userId, wanted)
      const quoteToken = randomUUID()
      quotes.set(quoteToken, { userId, terms: termsOf(wanted, finalAmount), expiresAt: now() + quoteTime })
      // An item's `charged` looks at the price before the discount, so it can be true for a final
      // price of 0.
      return c.json({
        data: {
          quoteToken,
          rootCategoryId: wanted.rootCategoryId,
          role: wanted.role,
          billingPeriod: wanted.billingPeriod,
          originalAmount,
          finalAmount,
          currency: 'IRT',
          currencyLabel: 'IRT',
          requiresPayment: finalAmount > 0,
          appliedRules: wanted.discountCode === null ? [] : [`discount:${wanted.discountCode.toUpperCase()}`],
          pricingSnapshot: '{}',
          items: items.map(({ sport: { id, name, group }, coveredUntil, price }) => ({
            categoryId: id,
            categoryName: name.fa,
            categoryNameTranslations: name,
            groupId: group.id,
            groupName: group.name.fa,
            groupNameTranslations: group.name,
            groupingKey: group.id,
            existingPeriodEndUtc: coveredUntil === null ? null : new Date(coveredUntil).toISOString(),
            basePrice: price,
            finalPrice: Math.round(price * left),
            charged: price > 0,
          })),
        },
      })
    })

    http.post('/WorkspaceRequests', signedIn, (c) => {
      const { userId } = c.var.session
      const { expectedQuoteToken, idempotencyKey: key, ...wanted } = readBody(c, choice)
      const order = once({ state, userId, key, request: wanted }, (): Order => {
        // Calculated again because the user's memberships may have changed since the preview.
        const { originalAmount, finalAmount } = priceOf(userId, wanted)
        // `ordersOf` also brings the orders up to date, so one that has passed its time unpaid
        // expires here and does not block a new one. An open order for the other role does not
        // count.
        if (
          ordersOf(frame, userId).some(
            ({ status, role }) => status === 'PendingPayment' && role === wanted.role,
          )
        )
          throw new Refusal('workspace.open_order_exists', 409)
        const quote = quotes.get(expectedQuoteToken ?? '')
        const isAgreed =
          quote?.userId === userId && quote.expiresAt > now() && quote.terms === termsOf(wanted, finalAmount)
        if (!isAgreed) throw new Refusal('workspace.pricing_changed', 409)
        const made: Order = {
          id: randomUUID(),
          userId,
          role: wanted.role,
          sportIds: wanted.selectedCategoryIds,
          billingPeriod: wanted.billingPeriod,
          originalAmount,
          finalAmount,
          status: finalAmount > 0 ? 'PendingPayment' : 'Succeeded',
          createdAt: now(),
          expiresAt: now() + paymentTime,
        }
        ordersIn(frame).set(made.id, made)
        // `bringUpToDate` only handles orders that wait for payment, so without this step a free
        // order would never begin its memberships.
        if (made.status === 'Succeeded') {
          const months = monthsOf[made.billingPeriod]
          for (const sportId of made.sportIds)
            extendMembership(frame, userId, { sportId, role: made.role, months })
        }
        return made
      })
      return c.json({
        data: {
          requestId: order.id,
          originalAmount: order.originalAmount,
          finalAmount: order.finalAmount,
          currency: 'IRT',
          currencyLabel: 'IRT',
          requiresPayment: order.finalAmount > 0,
          finalized: order.status === 'Succeeded',
          status: order.status,
          pricingSnapshot: '{}',
          expiresAtUtc: new Date(order.expiresAt).toISOString(),
        },
      })
    })
  },
}

/** Returns until when a membership in the sport's group lasts, which covers all its sports; null if there is none. */
function coverage(
  { group }: Sport,
  owned: { sportId: string; role: Role; periodEnd: number }[],
): number | null {
  // Keeps the end of each owned membership whose sport is in the same group, and drops the others.
  const ends = owned.flatMap(({ sportId, periodEnd }) =>
    sports.some(({ id, group: other }) => id === sportId && other.id === group.id) ? periodEnd : [],
  )
  // Without the check, `Math.max` of nothing would give -Infinity, and the sport would pass for
  // covered.
  return ends.length > 0 ? Math.max(...ends) : null
}

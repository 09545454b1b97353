/*
 * Shows program orders as an athlete and as a coach see them, in the list of purchases and in
 * their details. Ordinary screens use the orders that the service already has. For empty, rare and
 * failed lists the answer is replaced, which has to happen before the purchases are opened.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { openCoaching } from '../phone/open_coaching'
import { openPlan } from '../phone/open_training'
import { openPurchases } from '../phone/pay'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function purchases(phone: Phone, person: typeof athlete) {
  await signIn(phone, person)
  await openPurchases(phone)
}

/** Makes the service return these orders. */
function answer(phone: Phone, items: object[]) {
  // Has no next page, so the given orders are the whole list.
  const body = { items, nextCursor: null, hasMore: false }
  phone.services.faults.order({
    method: 'GET',
    path: '*/orders/page',
    times: 99,
    answer: { status: 200, body },
  })
}

/**
 * Each status becomes one order after the two pending ones, so Verifying gets the id "order 2" and
 * Else gets "order 8". An order's own fields are spread last and replace the common name.
 */
const statuses = ['Verifying', 'RequiresReview', 'Expired', 'Refunded', 'Cancelled', 'Succeeded', 'Else']

/** Orders in unusual states. */
const rareOrders = [
  { status: 'PendingPayment', lastPaymentOutcome: 'Failed', canPay: true, canCancel: true, amount: 450_000 },
  { status: 'PendingPayment', name: 'دوره‌ی آماده‌سازی کامل برای مسابقه‌های پاییز، بخش نخست: پایه و حجم' },
  ...statuses.map((status) => ({ status, amount: 12_345_678, paymentReference: '400812760345' })),
].map((order, index) => ({ id: `order ${index}`, name: 'قدرت', assignmentStatus: 'Active', ...order }))

export const screens: Screens = {
  program_orders: async (phone) => {
    await purchases(phone, athlete)
    await phone.see('workout.order.payment_continue')
  },
  program_order: async (phone) => {
    await signIn(phone, athlete)
    // Reaches the order through the plan that it belongs to, and not through the purchases.
    await openPlan(phone, 'چرخش بالاتنه و پایین‌تنه')
    await phone.tap('workout.order.payment_continue')
    await phone.see('workout.order.details')
  },
  program_order_coach: async (phone) => {
    await signIn(phone, coach)
    await openCoaching(phone, 'assignments')
    await phone.page.getByRole('heading', { name: 'چرخش بالاتنه و پایین‌تنه' }).tap()
    await phone.find('button', 'workout.order.title').last().tap()
    // This button appears when the orders are narrowed to one athlete, so the details that follow
    // are those of the assignment's athlete.
    await phone.find('button', 'workout.order.clear_athlete').waitFor()
    await phone.see('workout.order.details')
  },
  program_orders_none: async (phone) => {
    answer(phone, [])
    await purchases(phone, athlete)
    await phone.see('workout.order.empty')
  },
  program_orders_rare: async (phone) => {
    answer(phone, rareOrders)
    await purchases(phone, athlete)
    // Looks for the first of the listed statuses, which shows that the replaced answer has
    // arrived.
    await phone.see('workout.order.payment_verifying')
  },
  program_order_details: async (phone) => {
    await purchases(phone, coach)
    await phone.find('button', 'workout.order.details').first().tap()
    await phone.see('workout.order.financial_details')
  },
  program_orders_coach: async (phone) => {
    await purchases(phone, coach)
    await phone.see('workout.order.payment_pending')
  },
  program_orders_failed: async (phone) => {
    const path = '*/orders/page'
    // Announces the error, so that the ordered failure is not counted as a fault of the screen.
    phone.expectError('/orders/page')
    // Fails up to 99 times, so that repeated requests do not succeed before the picture is taken.
    phone.services.faults.order({ method: 'GET', path, times: 99, answer: { status: 503 } })
    await purchases(phone, athlete)
    await phone.see('label.try_again')
  },
}

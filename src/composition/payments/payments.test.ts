/*
 * Tests payments through the composed application, running against local services and a device
 * held in memory. The helpers sign an athlete in, find an order that is waiting for payment, pay
 * it and then play the gateway's part by posting to the payment page that was opened. Starting the
 * application again on the same device stands for a restart or a second window, because both share
 * the stored data. The tests then compare what the user was told, which pages were opened and
 * which payments the services hold.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { PaymentReturn } from '@/application/payments/payment_return'
import { type PaymentScope, PaymentUseCase } from '@/application/payments/payment_use_case'
import { composeApplication } from '@/composition/service_locator'
import { Interruption } from '@/composition/test/interruption'
import { memoryDevice } from '@/composition/test/memory_device'
import * as workoutServices from '@/composition/workout/workout_services'
import { forAccount } from '@/core/context/account_context'
import { UserAccount } from '@/domain/account/user_account'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { PaymentAttemptDao } from '@/infrastructure/payments/payment_attempt_dao'
import { HttpEngine } from '@/platform/http/http_engine'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { athlete } from '../../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'

type Device = ReturnType<typeof memoryDevice>

/**
 * Some tests replace these services halfway, so the helpers read this variable at the time of the
 * call instead of keeping a copy.
 */
let running: RunningLocalServices
/** The URLs of the payment pages to which the application has navigated. */
let pages: string[]

beforeEach(async () => {
  pages = []
  await openServices()
})

afterEach(async () => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  await running.close()
})

/**
 * Besides starting the services, this replaces the global `location`, so that going to a payment
 * page is recorded in `pages` and nothing navigates. It has to run again after each restart,
 * because the origin belongs to the running services.
 */
async function openServices() {
  running = await startLocalServices()
  vi.stubGlobal('location', { origin: running.origin, assign: (page: string) => pages.push(page) })
}

/** Signs the athlete in, on a new phone by default. */
async function takePhone(device = memoryDevice()): Promise<{ device: Device; get: Lookup }> {
  // The application starts first and the login follows, with tokens that a separate test client
  // got by verifying the athlete's number.
  const get = await start(device)
  const client = new TestClient(running)
  await client.verify(athlete.mobile)
  await get(AuthStateManager).login(
    new UserAccount(athlete.id, athlete.mobile),
    client.accessToken,
    client.refreshToken,
  )
  return { device, get }
}

/** Starts the application again on this phone: after it was killed, or in a second window. */
async function start({ ground }: Device): Promise<Lookup> {
  const services = await composeApplication(ground)
  await services.begin([workoutServices])
  return services.get
}

/**
 * Both helpers bind the repository to the athlete, so the calls below need no account id.
 */
const ordersOf = (get: Lookup) => forAccount(athlete.id, get(WorkspaceRepository))
const programOrdersOf = (get: Lookup) => forAccount(athlete.id, get(WorkoutOrderRepository))

/** Returns the payment scope of an order that the athlete has to pay: for a membership, or for a program. */
async function pendingOrder(get: Lookup, kind: 'workspace' | 'workout' = 'workspace'): Promise<PaymentScope> {
  const isPending = ({ status }: { status: string }) => status === 'PendingPayment'
  if (kind === 'workspace') {
    const orders = await ordersOf(get).getMyRequests()
    // If the list fails or holds no pending order, the scope ends in `false` or `undefined`. No
    // error is thrown here, so the problem shows up later, when this order is paid.
    return `workspace:${orders.ok && orders.value.find(isPending)?.requestId}`
  }
  const orders = await programOrdersOf(get).list({ role: 'member' }, null)
  return `workout:${orders.ok && orders.value.items.find(isPending)?.id}`
}

const createIntent = (get: Lookup, order: PaymentScope) => {
  // The scope is split at the colon: `workout:7` gives the kind `workout` and the id `7`, and the
  // intent is then created by the repository for program orders. Other kinds go to the workspace
  // repository.
  const [kind, id = ''] = order.split(':')
  return (kind === 'workout' ? programOrdersOf(get) : ordersOf(get)).createPaymentIntent(id)
}

/** Returns what the user is told: the status of the payment, or the text key of the error. */
async function pay(get: Lookup, order: PaymentScope): Promise<string> {
  const payment = await get(PaymentUseCase).pay(athlete.id, {
    scope: order,
    // The intent is passed as a function, so the use case decides whether and when to create one.
    createIntent: () => createIntent(get, order),
  })
  return payment.ok ? payment.value.status : payment.failure.messageKey
}

/**
 * Acts on the page that was opened last. The redirect is not followed, since the answer of the
 * gateway would lead back to the application.
 */
const atGateway = (way: 'pay' | 'refuse') =>
  fetch(`${pages.at(-1)}/${way}`, { method: 'POST', redirect: 'manual' })

/** Stops the services, and returns the statuses of all payments that were ever made for orders. */
const paymentsMade = (): string[] =>
  JSON.parse(running.services.close())
    .payments.map(([, payment]: [string, { status: string; source: string }]) => payment)
    .filter(({ source }: { source: string }) => source !== '')
    .map(({ status }: { status: string }) => status)

/** Interrupts a payment before or after one of its requests or writes. */
const interrupt = (device: Device, point: number, how: 'killed' | 'failed') =>
  new Interruption(point, how)
    .watch(HttpEngine.prototype, 'send', ({ url }) => /Payments|payment-intent/.test(url))
    .watch(PaymentAttemptDao.prototype, 'claim')
    .watch(PaymentAttemptDao.prototype, 'save')
    .watch(PaymentAttemptDao.prototype, 'clear')
    .watch(device.preferences, 'set', (key) => key.startsWith('payment'))

describe('an order is paid once', () => {
  it.each([
    ['killed', 'the first payment of a membership', 'workspace'],
    ['failed', 'the first payment of a membership', 'workspace'],
    ['killed', 'another payment of a program, after one that was refused', 'workout'],
    ['failed', 'another payment of a program, after one that was refused', 'workout'],
  ] as const)('wherever the start of a payment is interrupted (%s): %s', async (how, _, kind) => {
    // The program cases begin with a payment that is refused, so a `Cancelled` one is expected
    // before the paid one. The membership cases expect a single payment.
    const refused = kind === 'workspace' ? [] : ['Cancelled']
    // Moves the interruption one point further in each round until a round no longer reaches its
    // point. If a start had six points, rounds 0 to 5 would be interrupted, and round 6 would run
    // through undisturbed and end the loop. New points in the payment code are thus covered
    // without a change here.
    for (let point = 0, isThere = true; isThere; point++) {
      const { device, get } = await takePhone()
      const order = await pendingOrder(get, kind)
      if (refused.length > 0) {
        expect(await pay(get, order)).toBe('awaitingGateway')
        await atGateway('refuse')
      }
      // Set up after the refused payment, so that the points are counted from the start of the
      // payment under test.
      const interruption = interrupt(device, point, how)
      // The race is needed because the payment of a killed application may never settle. Without
      // it, the test would hang.
      const told = await Promise.race([pay(get, order), interruption.isKilled])
      // The interruption ends before the next attempt, which has to run undisturbed. Its result
      // tells whether the point was reached, and if not, the payment must have succeeded at once.
      isThere = interruption.end()
      if (!isThere) expect(told).toBe('awaitingGateway')

      // After a kill, the user tries again in a newly started application on the same phone. After
      // a mere failure, the running one is used again.
      expect(await pay(how === 'killed' ? await start(device) : get, order)).toBe('awaitingGateway')
      await atGateway('pay')
      const back = await start(device)
      expect(await back(PaymentReturn).take(athlete.id)).toMatchObject({ scope: order })
      // Paying an order that is already paid must report `paid` without opening another page, so
      // the number of pages has to stay the same.
      const opened = pages.length
      expect([await pay(back, order), pages.length]).toEqual(['paid', opened])
      expect(paymentsMade()).toEqual([...refused, 'Paid'])
      // Each round gets new services, so that payments of earlier rounds do not count. The last
      // ones opened are closed by `afterEach`.
      await running.close()
      await openServices()
    }
  })

  it('even if two windows start to pay at the same time', async () => {
    const { device, get } = await takePhone()
    const order = await pendingOrder(get)
    // The delay keeps the first request under way while the second window starts, so that the two
    // attempts overlap.
    running.services.faults.order({ method: 'POST', path: '*/Payments', delay: 200 })
    const told = await Promise.all([pay(get, order), pay(await start(device), order)])
    // Both windows may navigate, but they must arrive at the same payment page, which is why
    // distinct URLs are counted.
    expect([told, new Set(pages).size]).toEqual([['awaitingGateway', 'awaitingGateway'], 1])
    await atGateway('pay')
    expect([await pay(get, order), paymentsMade()]).toEqual(['paid', ['Paid']])
  })

  it('even if two windows start again after a refused payment', async () => {
    const { device, get } = await takePhone()
    const order = await pendingOrder(get)
    await pay(get, order)
    await atGateway('refuse')
    const told = await Promise.all([pay(get, order), pay(await start(device), order)])
    // It is enough that one window reaches the gateway. The other may be told something else, but
    // not that an attempt is pending.
    expect(told).toContain('awaitingGateway')
    expect(told).not.toContain('financial.pending_attempt')
    await atGateway('pay')
    expect([await pay(get, order), paymentsMade()]).toEqual(['paid', ['Cancelled', 'Paid']])
  })

  it('even if the services have lost the payment that was in progress', async () => {
    const { device, get } = await takePhone()
    const order = await pendingOrder(get)
    expect(await pay(get, order)).toBe('awaitingGateway')
    await running.close()
    await openServices()
    // The new services do not know the old tokens, so the athlete signs in again, but on the same
    // device, which still remembers the earlier attempt. The count below covers the new services
    // alone.
    expect(await pay((await takePhone(device)).get, order)).toBe('awaitingGateway')
    expect(paymentsMade()).toEqual(['AwaitingGateway'])
  })

  it('from two phones: the second one has to wait, and may pay if the first payment fails', async () => {
    // Two devices of the same athlete share no stored data, so they can learn about each other's
    // payment only through the services.
    const [mine, other] = [await takePhone(), await takePhone()]
    const order = await pendingOrder(mine.get)
    expect(await pay(mine.get, order)).toBe('awaitingGateway')
    expect(await pay(other.get, order)).toBe('workspace.payment_in_progress')
    await atGateway('refuse')
    expect(await pay(other.get, order)).toBe('awaitingGateway')
    expect(await pay(mine.get, order)).toBe('workspace.payment_in_progress')
    await atGateway('pay')
    // The phone that paid sees the result, while the other is still told that a payment is in
    // progress, even though the order is paid by now.
    expect([await pay(other.get, order), await pay(mine.get, order)]).toEqual([
      'paid',
      'workspace.payment_in_progress',
    ])
    expect(paymentsMade()).toEqual(['Cancelled', 'Paid'])
  })
})

it("asks for the payment page's URL by the payment's key if no other answer has it, and opens only safe URLs", async () => {
  const { get } = await takePhone()
  const order = await pendingOrder(get)
  const awaiting = { paymentId: 'p1', status: 'AwaitingGateway' }
  const answer = (method: string, path: string, body: object) =>
    running.services.faults.order({ method, path, answer: { status: 200, body } })
  // This answer announces a redirect but lacks its URL, so the application has to ask for the
  // payment by its key.
  answer('POST', '*/Payments', { ...awaiting, checkout: { type: 'Redirect' } })
  answer('GET', '*/Payments/by-key', { ...awaiting, redirectUrl: 'https://gateway.example/1' })
  expect([await pay(get, order), pages]).toEqual(['awaitingGateway', ['https://gateway.example/1']])

  // On the second attempt the status check gives no URL either, and the one found by key has the
  // `javascript:` scheme. The user gets an error, and the number of opened pages stays at 1.
  answer('POST', '*/Payments/p1/check-status', awaiting)
  answer('GET', '*/Payments/by-key', { ...awaiting, redirectUrl: 'javascript:alert(1)' })
  expect([await pay(get, order), pages.length]).toEqual(['payment.browser_failed', 1])
})

it('does not open a payment page for another account, or for a page that was closed', async () => {
  const { device, get } = await takePhone()
  const order = await pendingOrder(get)
  const params = { scope: order, createIntent: () => createIntent(get, order) }
  let isWanted = true
  const closed = get(PaymentUseCase).pay(athlete.id, {
    ...params,
    createIntent: async () => {
      // The page is closed while the intent is being created, so the wish to pay has ended by the
      // time the payment itself would be requested.
      isWanted = false
      return params.createIntent()
    },
    isWanted: () => isWanted,
  })
  // `somebody` is not the signed-in account. Both attempts must fail before a payment is requested
  // from the services.
  expect([(await closed).ok, (await get(PaymentUseCase).pay('somebody', params)).ok]).toEqual([false, false])
  expect([pages, running.services.received.find('POST', '*/Payments')]).toEqual([[], []])

  const note = () => device.preferences.getString('payment_return')
  // Here the payment stops being wanted as soon as the note for the return is stored, which is
  // later than in the case above. No page may open, and the note must be gone again, or a later
  // start would take it for a return.
  const left = await get(PaymentUseCase).pay(athlete.id, { ...params, isWanted: () => note() === null })
  expect([left.ok, pages, note()]).toEqual([false, [], null])
})

it('opens the receipt only once when the user comes back, even to the old window', async () => {
  const { device, get } = await takePhone()
  const navigator = get(AppNavigator)
  const opened = () => navigator.routes.length
  // The account has to be ready for navigation, because the application looks for a return only
  // then.
  get(AccountNavigationReadiness).begin(athlete.id)
  get(AccountNavigationReadiness).startupReady(athlete.id)
  expect(await pay(get, await pendingOrder(get))).toBe('awaitingGateway')
  expect(opened()).toBe(0)
  // Hiding and showing the window imitates the user leaving for the payment page and coming back.
  for (const isVisible of [false, true]) device.lifecycle.setVisible(isVisible)
  // The receipt opens asynchronously after the window is shown, so the number of routes is polled.
  await expect.poll(opened).toBe(1)
  for (const isVisible of [false, true]) device.lifecycle.setVisible(isVisible)
  // Taking the return uses it up: a second window on the same phone finds null, and coming back
  // once more has added no further route.
  expect([await (await start(device))(PaymentReturn).take(athlete.id), opened()]).toEqual([null, 1])
})

/*
 * Tests the verification of national IDs and bank accounts with the composed application against
 * local services. Before each test `openServices` starts the services and signs the athlete in,
 * and it fills the variables that the helpers share. The helpers read these at each call, so they
 * follow when a test opens the services again. Time at the services passes only when a test
 * advances `now`, and pages that the application wants to visit are collected in `pages`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { VerificationUseCase } from '@/application/wallet/verification_use_case'
import { Interruption } from '@/composition/test/interruption'
import { memoryDevice } from '@/composition/test/memory_device'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import { AccountContext, forAccount } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import { PaymentAttemptDao } from '@/infrastructure/payments/payment_attempt_dao'
import { HttpEngine } from '@/platform/http/http_engine'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { BankEditorCubit } from '@/presentation/features/wallet/bank_accounts/bank_editor_cubit'
import { athlete } from '../../../local_services/people/first_people'
import { foreignNationalId, slowNationalId } from '../../../local_services/services/verification/inquiry'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'
import * as walletServices from './wallet_services'

const ownNationalId = '0070070075'

let running: RunningLocalServices
let now: number
let pages: string[]
let get: Lookup
let phone: ReturnType<typeof memoryDevice>

// The arrow function matters: Vitest passes its test context to hooks, and `openServices` would
// take that for the device.
beforeEach(() => openServices())

async function openServices(device = memoryDevice()) {
  now = Date.now()
  pages = []
  running = await startLocalServices({ now: () => now })
  // Has to precede the sign-in, which needs the origin of the services just started. `assign`
  // records the page instead of leaving the current one.
  vi.stubGlobal('location', { origin: running.origin, assign: (page: string) => pages.push(page) })
  const { services } = await signedInPhone(running, athlete, device)
  await services.begin([walletServices])
  get = services.get
  phone = device
}

afterEach(async () => {
  vi.unstubAllGlobals()
  await running.close()
})

const expectValue = <T>(result: Result<T>): T => {
  if (result.ok) return result.value
  throw new Error(String(result.failure))
}

const ask = async <T>(question: (repository: FinancialVerificationRepository) => Promise<Result<T>>) =>
  expectValue(await AccountContext.run(athlete.id, () => question(get(FinancialVerificationRepository))))

/** Writes another national ID into the profile. */
async function setNationalId(nationalId: string) {
  // Uses a client of its own, so the profile changes at the services without the application on
  // the phone taking part.
  const client = new TestClient(running)
  await client.verify(athlete.mobile)
  const path = '/security/api/v1/UserProfile'
  const { id, userId, isNationalIdVerified, identityVersion, cityName, ...information } = (
    await client.request('GET', path)
  ).body.data as Record<string, unknown>
  const { provinceName, countryName, countryCode, ...known } = information
  // The new ID comes after the spread and so replaces the one that was read. The fields taken out
  // above are not sent back.
  expect((await client.request('PUT', path, { ...known, nationalId })).status).toBe(200)
}

/**
 * Reads the identity anew each time, so a changed national ID is taken into account. The result
 * stays wrapped because some tests expect a failure. Without a bank account, the request is for
 * the national ID itself.
 */
const prepare = async (bank: { id: string; version: number } | null = null) => {
  const identity = await ask((repository) => repository.getIdentity())
  return get(VerificationUseCase).prepare(athlete.id, { identity, bank })
}

/** Pays for a verification, and advances the clock far enough for its result. */
async function verify(bank: { id: string; version: number } | null = null) {
  const request = expectValue(await prepare(bank))
  expect(expectValue(await get(VerificationUseCase).pay(athlete.id, request))).toMatchObject({
    status: 'awaitingGateway',
  })
  // Pays at the page that `pay` has just opened, as the user would. The redirect is not followed,
  // since only the payment matters here. The second `pay` then returns null, which means that
  // nothing is left to pay, and opens no further page.
  await fetch(`${pages.at(-1)}/pay`, { method: 'POST', redirect: 'manual' })
  expect(expectValue(await get(VerificationUseCase).pay(athlete.id, request))).toBeNull()
  now += 20_000
  return request
}

const statuses = async () => (await ask((repository) => repository.getRequests())).map(({ status }) => status)

it('rejects the national ID of somebody else, and repeats an unanswered inquiry for free', async () => {
  expect(await prepare()).toMatchObject({ failure: { messageKey: 'financial.invalid_national_id' } })
  await setNationalId(foreignNationalId)
  await verify()
  expect(await statuses()).toEqual(['NotMatched'])

  await setNationalId(slowNationalId)
  const { id } = await verify()
  const [unanswered] = await ask((repository) => repository.getRequests())
  // The 20 seconds that `verify` lets pass bring no answer for this ID, so the request stays at
  // `Paid` and can be retried.
  expect(unanswered).toMatchObject({ id, status: 'Paid', retryVersion: '1' })
  if (unanswered) await ask((repository) => repository.retryRequest(unanswered))
  now += 20_000
  // Newest first. There are still two requests, so the retry continued the existing one instead of
  // adding a third.
  expect(await statuses()).toEqual(['Verified', 'NotMatched'])
  expect(await ask((repository) => repository.getIdentity())).toMatchObject({ isVerified: true })
  // One page for each of the two calls of `verify`. A retry that cost something would have opened
  // a third.
  expect(pages).toHaveLength(2)
})

it("verifies a bank account only after its owner's national ID, and again when that has changed", async () => {
  await setNationalId(ownNationalId)
  // Lower case and spaces are deliberate: the repository has to accept an IBAN as people type it.
  await ask((repository) => repository.addBank({ iban: 'ir41 0620 0000 0030 2120 4548 68', label: 'ملی' }))
  const bank = async () => (await ask((repository) => repository.getBanks()))[0]
  const added = await bank()
  if (!added) throw new Error('There is no bank account.')
  expect(added).toMatchObject({ status: 'Unverified', isIbanLocked: false })
  expect(await prepare(added)).toMatchObject({ failure: { messageKey: 'financial.identity_required' } })

  // The order counts: the bank account can be prepared only once the national ID is verified.
  await verify()
  await verify(added)
  expect(await bank()).toMatchObject({ status: 'Verified', isIbanLocked: true })

  await setNationalId(foreignNationalId)
  // The new national ID takes the verification away, but the IBAN stays locked.
  expect(await bank()).toMatchObject({ status: 'Unverified', isIbanLocked: true })
  expect(await prepare(added)).toMatchObject({ failure: { messageKey: 'financial.identity_required' } })
})

it.each(['killed', 'failed'] as const)(
  'orders an inquiry only once, wherever the order is interrupted (%s)',
  async (how) => {
    // Each round interrupts one point later, until a round ends without reaching its point. That
    // last round still runs the checks below, for an order without any interruption.
    for (let point = 0, isThere = true; isThere; point++) {
      // A different national ID cancels the request of the previous round.
      await setNationalId([ownNationalId, foreignNationalId][point % 2] ?? '')
      // Replaces the methods on the prototypes, which also reaches instances that the application
      // has already created. Requests to other URLs are not counted as steps. With `point` 2, two
      // points are passed and the third breaks off, which is the one before the second step if the
      // steps follow one another.
      const interruption = new Interruption(point, how)
        .watch(HttpEngine.prototype, 'send', ({ url }) => url.includes('/requests'))
        .watch(PaymentAttemptDao.prototype, 'claim')
        .watch(PaymentAttemptDao.prototype, 'save')
        .watch(PaymentAttemptDao.prototype, 'clear')
      // A killed `prepare` never settles, so without the race the test would wait forever.
      await Promise.race([prepare(), interruption.isKilled])
      // The methods have to be restored before the next `prepare`, which plays the user's second
      // try and must run undisturbed.
      isThere = interruption.end()
      expect(expectValue(await prepare())).toMatchObject({ status: 'AwaitingPayment' })
      // Each earlier round leaves exactly one cancelled request. For `point` 2 the list is one
      // `AwaitingPayment` and two `Cancelled`, and an inquiry ordered twice would make it longer.
      expect(await statuses()).toEqual(['AwaitingPayment', ...Array(point).fill('Cancelled')])
    }
  },
)

it('changes a bank account even if the answer is lost', async () => {
  await ask((repository) => repository.addBank({ iban: 'IR410620000000302120454868', label: 'ملی' }))
  const [account = null] = await ask((repository) => repository.getBanks())
  const editor = new BankEditorCubit(forAccount(athlete.id, get(FinancialVerificationRepository)), account)
  // The answer to the change gets lost, yet the editor has to report success.
  running.services.faults.order({ method: 'PUT', path: '*/bank-accounts/*', answer: 'lost' })
  const edit = { iban: '', label: 'پس‌انداز' }
  expect(await editor.save(edit)).toBe(true)
  await editor.close()
})

it('gives a bank account the corrected IBAN, not the one that was sent before without an answer', async () => {
  const label = 'ملی'
  await ask((repository) => repository.addBank({ iban: 'IR410620000000302120454868', label }))
  const [account] = await ask((repository) => repository.getBanks())
  if (!account) throw new Error('There is no bank account')
  const { faults } = running.services
  faults.order({ method: 'PUT', path: '*/bank-accounts/*', answer: 'lost' })
  // Also refuses the reading of the list, so after the lost answer the application cannot find out
  // there whether the change arrived.
  faults.order({ method: 'GET', path: '*/bank-accounts', answer: 'refused' })
  // Both changes start from the same `account`, read before the first one, just as a form that
  // stayed open would send them.
  const change = (iban: string) =>
    AccountContext.run(athlete.id, () =>
      get(FinancialVerificationRepository).changeBank(account, { iban, label }),
    )
  expect(await change('IR460170000000112233445566')).toMatchObject({ ok: false })
  expect(await change('IR820540102680020817909002')).toEqual({ ok: true })
  // The ending belongs to the second IBAN. The first one ends in 5566.
  expect(await ask((repository) => repository.getBanks())).toMatchObject([{ maskedIban: /9002$/ }])
})

it('can order an inquiry again if the services have lost it', async () => {
  for (const which of ['first', 'second']) {
    // Needed in each round, because the restarted services have lost the profile too.
    await setNationalId(ownNationalId)
    // `which` is compared only so that a failure shows the round.
    expect([which, await prepare()]).toMatchObject([
      which,
      { ok: true, value: { status: 'AwaitingPayment' } },
    ])
    // `openServices` overwrites `running`, and `afterEach` closes only the latest services, so the
    // old ones have to be closed here. The same device is passed on: the phone still remembers its
    // order while the services start empty.
    await running.close()
    await openServices(phone)
  }
})

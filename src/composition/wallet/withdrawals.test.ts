import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type WantedWithdrawal, WithdrawalUseCase } from '@/application/wallet/withdrawal_use_case'
import { composeApplication } from '@/composition/service_locator'
import { Interruption } from '@/composition/test/interruption'
import type { memoryDevice } from '@/composition/test/memory_device'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import { rial } from '@/domain/payments/rial'
import { PaymentAttemptDao } from '@/infrastructure/payments/payment_attempt_dao'
import { HttpEngine } from '@/platform/http/http_engine'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { coach } from '../../../local_services/people/first_people'
import type { Withdrawal } from '../../../local_services/services/wallet/withdrawal'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import * as walletServices from './wallet_services'

type Device = ReturnType<typeof memoryDevice>

const bank = { id: '6a1d0000-0000-4000-8000-000000000401', version: 1 }
const wanted: WantedWithdrawal = { bank, amountRial: rial(50_000_000) }
const less: WantedWithdrawal = { bank, amountRial: rial(10_000_000) }

let running: RunningLocalServices
let now: number
/** How many withdrawals the services have from the start. */
const earlier = 3

beforeEach(openServices)

afterEach(async () => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  await running.close()
})

async function openServices() {
  now = Date.now()
  running = await startLocalServices({ now: () => now })
  vi.stubGlobal('location', { origin: running.origin })
}

async function takePhone(): Promise<{ device: Device; get: Lookup }> {
  const { device, services } = await signedInPhone(running, coach)
  await services.begin([walletServices])
  return { device, get: services.get }
}

/** Starts the application again on this phone: after it was killed, or in a second window. */
async function start({ ground }: Device): Promise<Lookup> {
  const services = await composeApplication(ground)
  await services.begin([walletServices])
  return services.get
}

/** Returns what the user is told: how the withdrawal was made, or the text key of the error. */
async function withdraw(get: Lookup, changes: Partial<WantedWithdrawal> = {}): Promise<string> {
  const result = await get(WithdrawalUseCase).withdraw(coach.id, { ...wanted, ...changes })
  if (!result.ok) return result.failure.messageKey
  return result.value.isRecovered ? 'recovered' : 'created'
}

/** Stops the services, and returns the amounts of all withdrawals that the test has made. */
const withdrawalsMade = (): number[] =>
  JSON.parse(running.services.close())
    .withdrawals.slice(earlier)
    .map(([, { amountRial }]: [string, Withdrawal]) => amountRial)

/** Interrupts a withdrawal before or after one of its requests or writes. */
const interrupt = (point: number, how: 'killed' | 'failed') =>
  new Interruption(point, how)
    .watch(HttpEngine.prototype, 'send', ({ url }) => /withdrawal|Earnings/.test(url))
    .watch(PaymentAttemptDao.prototype, 'claim')
    .watch(PaymentAttemptDao.prototype, 'save')
    .watch(PaymentAttemptDao.prototype, 'refreshLock')

/** Lets the lock expire that a killed application has left behind. */
async function letLockEnd({ database }: Device) {
  await database.run('UPDATE payment_operation_locks SET expires_at = expires_at - 121')
}

describe('a withdrawal is made once', () => {
  it.each(['killed', 'failed'] as const)('wherever it is interrupted (%s)', async (how) => {
    const told = new Set<string>()
    for (let point = 0, isThere = true; isThere; point++) {
      const { device, get } = await takePhone()
      const interruption = interrupt(point, how)
      await Promise.race([withdraw(get), interruption.isKilled])
      isThere = interruption.end()

      const back = how === 'killed' ? await start(device) : get
      if (how === 'killed' && isThere) {
        expect(await withdraw(back)).toBe('financial.operation_in_progress')
        await letLockEnd(device)
      }
      const interrupted = await back(WithdrawalUseCase).recover(coach.id)
      const unknown = interrupted.ok ? interrupted.value.unknown : null
      if (unknown) expect(await withdraw(back, less)).toBe('financial.pending_attempt')
      told.add(await withdraw(back, { resumedKey: unknown?.key }))
      expect(withdrawalsMade()).toEqual([wanted.amountRial])
      await running.close()
      await openServices()
    }
    expect([...told].sort()).toEqual(['created', 'recovered'])
  })

  it('even if two windows and two phones try at the same time', async () => {
    const [mine, other] = [await takePhone(), await takePhone()]
    const window = await start(mine.device)
    running.services.faults.order({ method: 'POST', path: '*/withdrawal-authorization', delay: 200 })
    const told = await Promise.all([withdraw(mine.get), withdraw(window)])
    expect(told.sort()).toEqual(['created', 'financial.operation_in_progress'])
    expect(await withdraw(other.get, less)).toBe('financial.active_withdrawal')
    expect([await withdraw(window), await withdraw(window, less)]).toEqual([
      'recovered',
      'financial.pending_attempt',
    ])
    now += 10 * 60_000
    expect(await withdraw(other.get, less)).toBe('created')
    expect(withdrawalsMade()).toEqual([wanted.amountRial, less.amountRial])
  })
})

describe('an interrupted withdrawal', () => {
  const lose = (answer: 'refused' | 'lost') =>
    running.services.faults.order({ method: 'POST', path: '*/WalletFinance/withdrawals', answer, times: 2 })
  const interrupted = async (get: Lookup) => {
    const result = await get(WithdrawalUseCase).recover(coach.id)
    return result.ok ? result.value : { found: null, unknown: null }
  }

  it('can be given up if it has never reached the service', async () => {
    const { get } = await takePhone()
    lose('refused')
    expect(await withdraw(get)).toBe('errors.network.unanswered')
    expect(await withdraw(get, less)).toBe('financial.pending_attempt')
    const { unknown } = await interrupted(get)
    expect(unknown).toMatchObject({ amountRial: wanted.amountRial, resourceId: bank.id, paymentId: null })
    await get(WithdrawalUseCase).giveUp(coach.id, unknown?.key ?? '')
    expect([await interrupted(get), await withdraw(get, less)]).toEqual([
      { found: null, unknown: null },
      'created',
    ])
    expect(withdrawalsMade()).toEqual([less.amountRial])
  })

  it('cannot be given up if it has reached the service after all, and is returned instead', async () => {
    const { get } = await takePhone()
    lose('refused')
    await withdraw(get)
    const { unknown } = await interrupted(get)
    lose('lost')
    await withdraw(get, { resumedKey: unknown?.key })
    const result = await get(WithdrawalUseCase).giveUp(coach.id, unknown?.key ?? '')
    expect(result).toMatchObject({ ok: true, value: { found: { status: 'Requested' }, unknown: null } })
    expect(withdrawalsMade()).toEqual([wanted.amountRial])
  })
})

it('allows the next withdrawal if the service has forgotten the one before', async () => {
  const { get } = await takePhone()
  expect(await withdraw(get)).toBe('created')
  now += 10 * 60_000
  running.services.faults.order({ method: 'GET', path: '*/by-key', answer: { status: 200, body: null } })
  expect([await withdraw(get, less), withdrawalsMade()]).toEqual([
    'created',
    [wanted.amountRial, less.amountRial],
  ])
})

it('cancels a withdrawal even if the answer is lost and a second cancellation would be refused', async () => {
  const { get } = await takePhone()
  const made = await get(WithdrawalUseCase).withdraw(coach.id, wanted)
  if (!made.ok) throw new Error(String(made.failure))
  const refusal = { status: 409, body: { code: 'errors.conflict' } }
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: 'lost' })
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: refusal })
  const cancelled = await get(WithdrawalUseCase).cancel(coach.id, made.value.withdrawal)
  expect(cancelled).toEqual({ ok: true })
})

it('recognises its own withdrawal after a lost answer, even if the next attempt is refused because of it', async () => {
  const { get } = await takePhone()
  const refusal = { status: 409, body: { code: 'withdrawal_already_active' } }
  running.services.faults.order({ method: 'POST', path: '*/withdrawals', answer: 'lost' })
  running.services.faults.order({ method: 'POST', path: '*/withdrawals', answer: refusal })
  expect(await withdraw(get)).toBe('recovered')
  expect(withdrawalsMade()).toEqual([wanted.amountRial])
})

it('allows another withdrawal at once after one was refused', async () => {
  const { get } = await takePhone()
  expect([
    await withdraw(get, { amountRial: rial(1_990_000_000) }),
    await withdraw(get, { amountRial: rial(100) }),
    await withdraw(get, { bank: { ...bank, version: 9 } }),
    await withdraw(get),
  ]).toEqual([
    'financial.insufficient_balance',
    'financial.withdrawal_bounds',
    'financial.profile_changed',
    'created',
  ])
})

it('writes neither the authorization of a withdrawal nor the IBAN into reports or the database', async () => {
  const { device, get } = await takePhone()
  const secrets = ['aB3-'.repeat(16), 'IR510170000000100032345678']
  const answer = (path: string, status: number, body: object) =>
    running.services.faults.order({ method: 'POST', path, answer: { status, body } })
  answer('*/withdrawal-authorization', 200, {
    authorization: secrets[0],
    bankAccountId: bank.id,
    bankVersion: bank.version,
  })
  answer('*/WalletFinance/withdrawals', 500, { message: secrets.join(' may not pay to ') })
  expect(await withdraw(get)).toBe('errors.server')

  const reports = () => running.services.received.find('POST', '*/ClientErrors*')
  await expect.poll(() => reports().length).toBeGreaterThan(0)
  const stored = [
    await device.database.all('SELECT * FROM payment_attempts'),
    await device.database.all('SELECT * FROM user_settings'),
  ]
  const written = JSON.stringify([reports().map(({ body }) => body), stored])
  expect(written).toContain('may not pay to')
  expect(secrets.filter((secret) => written.includes(secret))).toEqual([])
})

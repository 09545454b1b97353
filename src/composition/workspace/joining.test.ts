import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import { forAccount } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import type { WorkspaceRequestParams } from '@/domain/workspace/workspace_order'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { coach } from '../../../local_services/people/first_people'
import { allSports, sports } from '../../../local_services/people/sports'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'

let running: RunningLocalServices
let passed = 0

beforeEach(async () => {
  passed = 0
  const now = () => Date.now() + passed
  running = await startLocalServices({ now, accessTokenSeconds: 3600 })
  vi.stubGlobal('location', { origin: running.origin })
})

afterEach(async () => {
  vi.unstubAllGlobals()
  await running.close()
})

async function open() {
  const { device, services } = await signedInPhone(running, coach)
  const orders = forAccount(coach.id, services.get(WorkspaceRepository))
  const wish = (sport: string, given: Partial<WorkspaceRequestParams> = {}): WorkspaceRequestParams => ({
    rootCategoryId: allSports.id,
    selectedCategoryIds: sports.flatMap(({ id, name }) => (name.en === sport ? id : [])),
    role: 'member',
    billingPeriod: 'monthly',
    discountCode: null,
    idempotencyKey: crypto.randomUUID(),
    expectedQuoteToken: null,
    expectedAmount: null,
    ...given,
  })
  const priced = async (request: WorkspaceRequestParams) => {
    const price = await orders.previewPricing(request)
    if (!price.ok) return request
    const { quoteToken: expectedQuoteToken, finalAmount: expectedAmount } = price.value
    return { ...request, expectedQuoteToken, expectedAmount }
  }
  return { device, workspaces: services.get(AccountWorkspaces), orders, wish, priced }
}

const told = <T>(result: Result<T>) => (result.ok ? result.value : result.failure.messageKey)

it('makes only one order even if answers are lost, and none at an outdated price', async () => {
  const { orders, wish, priced } = await open()
  const wanted = await priced(wish('Running'))
  passed = 11 * 60_000
  expect(told(await orders.createRequest(wanted))).toBe('workspace.pricing_changed')

  const renewed = await priced(wanted)
  const path = '/workspace/api/WorkspaceRequests'
  running.services.faults.order({ method: 'POST', path, answer: 'lost', times: 2 })
  expect((await orders.createRequest(renewed)).ok).toBe(false)
  const repeated = await orders.createRequest({ ...renewed, expectedQuoteToken: 'an older one' })
  const listed = await orders.getMyRequests()
  expect(listed.ok && listed.value.map(({ requestId }) => requestId)).toEqual([
    repeated.ok && repeated.value.requestId,
  ])
  const other = await priced(wish('Yoga'))
  expect(told(await orders.createRequest(other))).toBe('workspace.open_order_exists')
  running.services.faults.order({ method: 'POST', path, answer: 'lost', times: 2 })
  expect((await orders.createRequest(other)).ok).toBe(false)
})

it('orders a sport as a coach after ordering it as an athlete, even if the first requests fail', async () => {
  const { device, orders, wish, priced } = await open()
  const asAthlete = await orders.createRequest(await priced(wish('Running')))
  const asCoach = await priced(wish('Running', { role: 'mentor' }))
  device.connectivity.setOnline(false)
  expect(told(await orders.createRequest(asCoach))).toBe('errors.network.no_internet')
  device.connectivity.setOnline(true)
  const path = '/workspace/api/WorkspaceRequests'
  running.services.faults.order({ method: 'POST', path, answer: 'refused', times: 2 })
  expect(told(await orders.createRequest(asCoach))).toBe('errors.network.unanswered')
  expect(told(await orders.createRequest(asCoach))).toMatchObject({ finalAmount: 240_000 })
  expect(told(asAthlete)).toMatchObject({ finalAmount: 95_000 })
})

it('reports a free order as successful after its answer was lost twice', async () => {
  const { orders, wish, priced } = await open()
  const free = await priced(wish('Running', { discountCode: 'hediye' }))
  const path = '/workspace/api/WorkspaceRequests'
  running.services.faults.order({ method: 'POST', path, answer: 'lost', times: 2 })
  expect(told(await orders.createRequest(free))).toBe('errors.network.unanswered')
  expect(told(await orders.createRequest(free))).toMatchObject({ status: 'Succeeded' })
})

it.each([
  ['Bodybuilding', { role: 'mentor' }, 'workspace.already_owned'],
  ['Running', { discountCode: 'nothing' }, 'discount.invalid_code'],
  ['Chess', {}, 'workspace.invalid_selection'],
] as const)('returns no price for %s with %o', async (sport, given, refusal) => {
  const { orders, wish } = await open()
  expect(told(await orders.previewPricing(wish(sport, given)))).toBe(refusal)
})

it('opens a free workspace at once', async () => {
  const { workspaces, orders, wish, priced } = await open()
  await workspaces.refresh(coach.id)
  expect(workspaces.current(coach.id).selected?.role).toBe('mentor')
  await orders.createRequest(await priced(wish('Running', { discountCode: 'hediye' })))
  await workspaces.ordered(coach.id)
  expect(workspaces.current(coach.id).selected).toMatchObject({ latinName: 'Running', role: 'member' })
})

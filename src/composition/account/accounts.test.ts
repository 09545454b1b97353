import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { AccountDeactivationNotice } from '@/application/account/account_deactivation_notice'
import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DeleteAccountUseCase } from '@/application/account/delete_account_use_case'
import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { LogoutCurrentDeviceUseCase } from '@/application/account/logout_current_device_use_case'
import { type TokenRefreshResult, TokenRefreshService } from '@/application/account/token_refresh_service'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { composeApplication, composeFirstScreen } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { LaterSubsystems } from '@/composition/subsystem'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountContext } from '@/core/context/account_context'
import {
  AuthenticationFailure,
  type Failure,
  NetworkFailure,
  RateLimitFailure,
  ServerFailure,
} from '@/core/errors/failure'
import { failed, success, valueOr } from '@/core/errors/result'
import { AccountRepository } from '@/domain/account/account_repository'
import { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import { UserAccount } from '@/domain/account/user_account'
import { TokenRefreshServiceImpl } from '@/infrastructure/account/token_refresh_service_impl'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach } from '../../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'

let running: RunningLocalServices
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator
let accounts: AuthStateManager
let clock: number

async function start() {
  services = await composeApplication(device.ground)
  accounts = services.get(AuthStateManager)
}

async function signIn({ id, mobile }: { id: string; mobile: string }) {
  const client = new TestClient(running)
  await client.verify(mobile)
  await accounts.login(new UserAccount(id, mobile), client.accessToken, client.refreshToken)
}

const signedIn = () => accounts.accounts.map(({ userId }) => userId)
/** Sends a request that needs the account's token. */
const listSessions = ({ id }: { id: string }) =>
  AccountContext.run(id, () => services.get(DeviceSessionRepository).list(null))

beforeEach(async () => {
  clock = Date.now()
  running = await startLocalServices({ now: () => clock })
  vi.stubGlobal('location', { origin: running.origin })
  device = memoryDevice()
  await start()
})

afterEach(async () => {
  vi.unstubAllGlobals()
  await running.close()
})

describe('signed-in accounts', () => {
  it('are restored after a restart, with the same one on screen', async () => {
    await signIn(coach)
    await signIn(athlete)
    await accounts.switchAccount(coach.id)
    await start()
    expect([signedIn(), accounts.currentUserId]).toEqual([[coach.id, athlete.id], coach.id])
    expect((await listSessions(athlete)).ok).toBe(true)
  })

  it('do not come back after an interrupted sign-out, and neither do their tokens', async () => {
    await signIn(coach)
    await device.preferences.set(`pending_account_logout_${coach.id}`, true)
    await start()
    expect([signedIn(), await device.storage.keys('')]).toEqual([[], []])

    await signIn(coach)
    const deleting = vi.spyOn(device.storage, 'delete').mockRejectedValue(new Error('busy'))
    await expect(accounts.logoutAccount(coach.id)).rejects.toThrow('busy')
    deleting.mockRestore()
    await start()
    expect([signedIn(), await device.storage.keys('')]).toEqual([[], []])
    await signIn(coach)
    await start()
    expect(signedIn()).toEqual([coach.id])
  })

  it('are signed out even if parts of the sign-out fail, and the next account comes on screen', async () => {
    await signIn(athlete)
    await signIn(coach)
    services.get(AccountHooks).loggingOut.push(
      () => Promise.reject(new Error('push')),
      () => Promise.reject(new Error('socket')),
    )
    const leaving = accounts.logoutAccount(coach.id)
    await expect(leaving).rejects.toThrow('Account cleanup failed in 2 operations')
    expect([signedIn(), accounts.currentUserId]).toEqual([[athlete.id], athlete.id])
    expect(await accounts.getAccessTokenFor(coach.id)).toBeNull()
  })

  it('can still send requests while another one is slow to sign out', async () => {
    await signIn(coach)
    await signIn(athlete)
    let finish = () => {}
    services.get(AccountHooks).loggingOut.push(() => new Promise((resolve) => (finish = resolve)))
    const leaving = accounts.logoutAccount(coach.id)
    expect((await listSessions(athlete)).ok).toBe(true)
    finish()
    await leaving
  })

  it('are signed out without an error if the service has already ended the session', async () => {
    const logOut = () => services.get(LogoutCurrentDeviceUseCase).call(coach.id)
    await signIn(coach)
    const request = { method: 'POST', path: '/security/api/v1/User/Logout' }
    running.services.faults.order({ ...request, answer: 'lost' })
    expect([await logOut(), signedIn()]).toEqual([success(true), []])
  })

  it('end their session as soon as the sign-out is called, before work that is already waiting', async () => {
    await signIn(coach)
    const isLive = accounts.captureSession(coach.id)
    const expectedRefreshToken = (await accounts.getRefreshTokenFor(coach.id)) ?? ''
    const tokens = { accessToken: 'new', refreshToken: 'new', expectedRefreshToken }
    const late = accounts.updateTokensIfCurrent(coach.id, tokens)
    const leaving = accounts.logoutAccount(coach.id)
    expect(isLive?.()).toBe(false)
    expect(await late).toBe(false)
    await leaving
    expect(accounts.captureSession(coach.id)).toBeNull()
  })
})

describe('expired tokens', () => {
  const refresh = { method: 'POST', path: '/security/api/v1/User/RefreshToken' }
  const refreshes = () => running.services.received.find(refresh.method, refresh.path).length

  it('are refreshed once for each account, however many requests need a new one', async () => {
    await signIn(coach)
    await signIn(athlete)
    for (const { id } of [coach, athlete]) running.services.expireTokens(id)
    const results = await Promise.all([coach, athlete, coach, athlete, coach].map(listSessions))
    expect([results.every(({ ok }) => ok), refreshes(), signedIn().length]).toEqual([true, 2, 2])
  })

  it('are not refreshed again for a request that was refused with an older token', async () => {
    await accounts.login(new UserAccount(coach.id, coach.mobile), 'new', 'next')
    expect(await services.get(TokenRefreshServiceImpl).renew(coach.id, 'old')).toBe('refreshed')
    expect(refreshes()).toBe(0)
  })

  it.each<[body: unknown, result: TokenRefreshResult, accessToken: string, refreshToken: string]>([
    [{ accessToken: 'new', refreshToken: 'next' }, 'refreshed', 'new', 'next'],
    [{ data: { token: 'new' } }, 'refreshed', 'new', 'old'],
    [{ data: { refreshToken: 'next' } }, 'temporaryFailure', 'old', 'old'],
    ['busy', 'temporaryFailure', 'old', 'old'],
  ])('are replaced only if the answer has an access token: %j', async (body, result, ...tokens) => {
    await accounts.login(new UserAccount(coach.id, coach.mobile), 'old', 'old')
    running.services.faults.order({ ...refresh, answer: { status: 200, body } })
    expect(await services.get(TokenRefreshService).refreshToken(coach.id)).toBe(result)
    expect([await accounts.getAccessTokenFor(coach.id), await accounts.getRefreshTokenFor(coach.id)]).toEqual(
      tokens,
    )
  })

  it('lead to a sign-out if the service refuses to refresh them, but only of that account', async () => {
    await signIn(coach)
    await signIn(athlete)
    running.services.expireTokens(coach.id)
    running.services.faults.order({
      ...refresh,
      answer: { status: 401, body: { code: 'security.authentication.account_deactivated' } },
    })
    // Even if the sign-out itself fails, the user has to learn why the sign-in has ended.
    services.get(AccountHooks).loggingOut.push(() => Promise.reject(new Error('push')))
    const notices: string[] = []
    services.get(AccountDeactivationNotice).events.subscribe(({ mobileNumber }) => notices.push(mobileNumber))
    services.get(AccountHooks).signInEnded.push(() => notices.push('a second reason'))
    const [refused, other] = await Promise.all([listSessions(coach), listSessions(athlete)])
    expect([refused.ok, other.ok, signedIn(), notices]).toEqual([false, true, [athlete.id], [coach.mobile]])
  })

  it('do not delete drafts when they end a sign-in, unless the user was signing out', async () => {
    const conversation = { accountId: coach.id, peerId: athlete.id }
    const words = async () => {
      const found = services.get(UnsentWords).of(conversation)
      await found.restore()
      found.fill()
      return found.draft.text
    }
    const endSignIn = () => {
      running.services.expireTokens(coach.id)
      running.services.faults.order({ ...refresh, answer: { status: 401 } })
    }
    await signIn(coach)
    services.get(UnsentWords).of(conversation).write('half a thought')
    endSignIn()
    expect([(await listSessions(coach)).ok, signedIn()]).toEqual([false, []])
    await start()
    await signIn(coach)
    expect(await words()).toBe('half a thought')
    const notices: string[] = []
    services.get(AccountHooks).signInEnded.push(({ userId }) => notices.push(userId))
    endSignIn()
    await services.get(LogoutCurrentDeviceUseCase).call(coach.id)
    expect([signedIn(), await words(), notices]).toEqual([[], '', []])

    await signIn(coach)
    services.get(UnsentWords).of(conversation).write('half a thought')
    const logout = { method: 'POST', path: '/security/api/v1/User/Logout' }
    running.services.faults.order({ ...logout, delay: 300, answer: { status: 204 } })
    const leaving = services.get(LogoutCurrentDeviceUseCase).call(coach.id)
    await expect.poll(() => running.services.received.find(logout.method, logout.path)).toHaveLength(2)
    endSignIn()
    // The refused refresh signs the account out before the service has answered the user's own sign-out.
    expect([(await listSessions(coach)).ok, signedIn()]).toEqual([false, []])
    expect([await leaving, await words()]).toEqual([success(true), ''])
  })

  it.each([
    ['its keys are deleted if it is gone', 'lost', []],
    ['its keys stay if only the sign-in has ended', 'refused', ['key']],
  ] as const)('after an unanswered deletion of the account, %s', async (_, answer, left) => {
    await signIn(coach)
    const prefix = `user_${coach.id}_`
    await device.storage.write(`${prefix}key`, 'secret')
    const account = services.get(AccountRepository)
    const asked = await AccountContext.run(coach.id, () => account.requestDeleteAccountOtp())
    const deletion = { method: 'DELETE', path: '/security/api/v1/User/DeleteAccount' }
    const { faults } = running.services
    faults.order({ ...deletion, answer })
    faults.order({ ...deletion, answer: { status: 401 } })
    faults.order({ ...refresh, answer: { status: 401 } })
    // The service does not say whether the account still exists, so the next start has to ask again.
    faults.order({ method: 'GET', path: '/chat/api/public/profiles/*', answer: { status: 503 } })
    const notices: string[] = []
    services.get(AccountHooks).signInEnded.push(({ userId }) => notices.push(userId))
    const useCase = new DeleteAccountUseCase(account, services.get(DeletedAccounts))
    const code = String(running.services.lastCode(coach.mobile))
    const deleted = await useCase.call(coach.id, { code, otpToken: String(valueOr(asked, '')) })
    expect([deleted.ok, notices, await device.storage.keys(prefix)]).toEqual([
      false,
      [coach.id],
      [`${prefix}key`],
    ])
    await start()
    await services.get(DeletedAccounts).finish()
    expect(await device.storage.keys(prefix)).toEqual(left.map((key) => prefix + key))
  })

  it("an interrupted deletion of an account's data is finished at the next start, even if nobody is signed in", async () => {
    const key = `user_${coach.id}_key`
    await device.storage.write(key, 'secret')
    await device.preferences.set(`deleted_account_${coach.id}`, true)
    const { get } = await composeFirstScreen(device.ground)
    get(StartupTasks).runAfterFirstFrame()
    await get(LaterSubsystems).begin()
    await expect.poll(() => device.preferences.keys('deleted_account_')).toEqual([])
    expect(await device.storage.keys(key)).toEqual([])
  })

  it('are replaced even if the new ones cannot be stored', async () => {
    await signIn(coach)
    running.services.expireTokens(coach.id)
    vi.spyOn(device.storage, 'writeAll').mockRejectedValueOnce(new Error('no room'))
    expect([(await listSessions(coach)).ok, (await listSessions(coach)).ok, refreshes()]).toEqual([
      true,
      true,
      1,
    ])
  })

  it('can still be refreshed after answers were lost, even a restart and a day later', async () => {
    await signIn(coach)
    running.services.expireTokens(coach.id)
    running.services.faults.order({ ...refresh, times: 3, answer: 'lost' })
    for (const _ of [1, 2]) expect(await listSessions(coach)).toEqual(failed(new NetworkFailure()))
    await start()
    expect(await listSessions(coach)).toEqual(failed(new NetworkFailure()))
    clock += 24 * 3_600_000
    expect([(await listSessions(coach)).ok, signedIn()]).toEqual([true, [coach.id]])
  })

  it('can be refreshed again if the application ended before it had stored the new ones', async () => {
    await signIn(coach)
    running.services.expireTokens(coach.id)
    const storing = vi.spyOn(device.storage, 'writeAll').mockReturnValueOnce(new Promise(() => {}))
    void listSessions(coach)
    await expect.poll(() => storing).toHaveBeenCalled()
    // This request must not use the new token before it is stored: the service would then invalidate the old ones.
    void listSessions(coach)
    const requests = () => running.services.received.find('GET', '/security/api/v1/Sessions')
    await expect.poll(() => requests().filter(({ status }) => status)).toHaveLength(2)
    await start()
    expect([(await listSessions(coach)).ok, signedIn()]).toEqual([true, [coach.id]])
  })

  it.each<[FaultOrder['answer'], Failure]>([
    [{ status: 503 }, new ServerFailure()],
    [{ status: 429 }, new RateLimitFailure()],
    ['refused', new NetworkFailure()],
    ['nonsense', new NetworkFailure()],
    [{ status: 400 }, new AuthenticationFailure()],
  ])('are kept if the refresh fails with %j, and the user learns why', async (answer, failure) => {
    await signIn(coach)
    running.services.expireTokens(coach.id)
    running.services.faults.order({ ...refresh, answer })
    expect(await listSessions(coach)).toEqual(failed(failure))
    expect((await listSessions(coach)).ok).toBe(true)
  })
})

/*
 * Tests the life of the chat connection in a fully composed application, with a device in memory
 * and local services at the other end. Each test signs accounts in through the real account
 * manager, disturbs the network, the tokens, the clock or the session, and watches two things: the
 * state of socket and event gate, and the number of joins that the service has received. The clock
 * stands still unless a test moves it, so every pause before a reconnection has to be passed
 * explicitly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { EventGateService } from '@/application/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { SocketSessionManager } from '@/application/socket/socket_session_manager'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { AccountContext } from '@/core/context/account_context'
import { UserAccount } from '@/domain/account/user_account'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { athlete, coach } from '../../../local_services/people/first_people'
import { TestClient } from '../../../local_services/test_client'

const running = runningServices()
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator
let accounts: AuthStateManager

/**
 * Counts all joins received so far. An expected 2 therefore means the first connection and exactly
 * one more, not two new ones.
 */
const joins = () => running.services.received.find('PUSH', 'phx_join').length
const refreshes = () => running.services.received.find('POST', '*/User/RefreshToken').length
const signedIn = () => accounts.accounts.map(({ userId }) => userId)

/**
 * Session and gate are both looked up for the account of the context, so the two states belong to
 * the given person even if another account is on screen.
 */
function stateOf({ id }: { id: string }) {
  return AccountContext.run(id, () => [
    services.get(SocketSessionManager).getOrCreateSession().state,
    services.get(EventGateService).getState(),
  ])
}

/**
 * Polls in real time, since sockets open in their own time. The result must be awaited, or nothing
 * is checked.
 */
const isConnected = (person: { id: string }) =>
  expect.poll(() => stateOf(person)).toEqual(['connected', 'open'])

/**
 * The client verifies first, because only then does it hold the tokens that the login stores.
 * Passing an earlier client signs the same one in again.
 */
async function signIn({ id, mobile }: { id: string; mobile: string }, client = new TestClient(running)) {
  await client.verify(mobile)
  await accounts.login(new UserAccount(id, mobile), client.accessToken, client.refreshToken)
  return client
}

beforeEach(async () => {
  vi.stubGlobal('WebSocket', NodeWebSocket)
  device = memoryDevice()
  services = await composeApplication(device.ground)
  accounts = services.get(AuthStateManager)
  // Faked only after composing, so that nothing awaited there can hang on a clock that nobody
  // moves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  services.get(StartupTasks).runAfterFirstFrame()
})

afterEach(() => {
  // Retires what is still signed in while the timers are fake, so that no reconnection runs on
  // into the next test.
  for (const userId of signedIn()) services.get(SocketAuthCoordinator).retireAccount(userId)
  vi.useRealTimers()
})

it('connects every account that has been on screen, until it signs out', async () => {
  await signIn(coach)
  await isConnected(coach)
  // The second sign-in must not cost the first account its connection: the coach stays connected
  // in the background.
  await signIn(athlete)
  await isConnected(athlete)
  expect(stateOf(coach)[0]).toBe('connected')
  await accounts.logoutAccount(coach.id)
  await expect.poll(() => stateOf(coach)).toEqual(['disconnected', 'closed'])
  // One join for each account: signing the coach out has not made the athlete join again.
  expect([stateOf(athlete)[0], joins()]).toEqual(['connected', 2])
})

it('connects an account anew if the tokens of another sign-in cannot be stored', async () => {
  const client = await signIn(coach)
  await isConnected(coach)
  // Fails just the next write, which is the one that stores the tokens of the second sign-in.
  vi.spyOn(device.storage, 'writeAll').mockRejectedValueOnce(new Error('no room'))
  await expect(signIn(coach, client)).rejects.toThrow('no room')
  await isConnected(coach)
  // The account stays signed in, and the second join shows that the connection was made anew and
  // not merely left open.
  expect([signedIn(), joins()]).toEqual([[coach.id], 2])
})

it('reconnects with a new token if the service rejects the old one', async () => {
  await signIn(coach)
  await isConnected(coach)
  running.services.expireTokens(coach.id)
  await expect.poll(refreshes).toBe(1)
  await expect.poll(() => stateOf(coach)[0]).toBe('disconnected')
  // The reconnection waits on a timer. Without this step the fake clock would hold it back for
  // good.
  vi.advanceTimersByTime(1_200)
  await isConnected(coach)
  expect([refreshes(), joins()]).toEqual([1, 2])
})

it('signs out at once when another device has ended this one’s session', async () => {
  await signIn(coach)
  await isConnected(coach)
  const other = new TestClient(running)
  await other.verify(coach.mobile)
  const { items } = (await other.request('GET', '/security/api/v1/Sessions?limit=20')).body
  // The newer sign-in is listed first, so the second entry is the session of the phone under test.
  const [, first] = items as { id: string; loginId: string }[]
  await other.request('POST', `/security/api/v1/Sessions/${first?.id}/Revoke`, { loginId: first?.loginId })
  await expect.poll(signedIn).toEqual([])
})

it('does not reconnect an account that signs out while its token is being refreshed', async () => {
  await signIn(coach)
  await isConnected(coach)
  // The delay holds the answer back, so that the sign-out begins while the refresh is still under
  // way.
  running.services.faults.order({ method: 'POST', path: '*/User/RefreshToken', delay: 100 })
  running.services.expireTokens(coach.id)
  await expect.poll(refreshes).toBe(1)
  // Awaited only after the clock has moved, since it may itself be waiting for something that
  // needs time to pass.
  const leaving = accounts.logoutAccount(coach.id)
  // A minute is ample for any reconnection left over to fire. The single join shows that none did.
  await vi.advanceTimersByTimeAsync(60_000)
  await leaving
  expect([stateOf(coach), joins()]).toEqual([['disconnected', 'closed'], 1])
})

it('waits while the device is offline, and then until the network has been stable for a moment', async () => {
  await signIn(coach)
  await isConnected(coach)
  device.connectivity.setOnline(false)
  await expect.poll(() => stateOf(coach)).toEqual(['disconnected', 'closed'])
  device.connectivity.setOnline(true)
  // One second online is too short: going offline again calls off the attempt, and even a minute
  // later there is still one join. The 1,500 ms further down are enough.
  vi.advanceTimersByTime(1_000)
  device.connectivity.setOnline(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(joins()).toBe(1)
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await isConnected(coach)
  expect(joins()).toBe(2)
})

it('reconnects even if the clock is set back at the same moment', async () => {
  await signIn(coach)
  await isConnected(coach)
  device.connectivity.setOnline(false)
  device.connectivity.setOnline(true)
  // Sets the date back an hour without firing timers. If the wait were measured against the date,
  // an hour would still be left after the 1,500 ms.
  vi.setSystemTime(Date.now() - 3_600_000)
  vi.advanceTimersByTime(1_500)
  await expect.poll(joins).toBe(2)
})

it('never reconnects an account that the service has locked out', async () => {
  const answer = { status: 403, body: { reason: 'forbidden' } }
  // Refuses the join itself, not the socket. The gate then ends in 'error', unlike the 'closed' of
  // a sign-out or an offline device.
  running.services.faults.order({ method: 'PUSH', path: 'phx_join', answer })
  await signIn(coach)
  await expect.poll(() => stateOf(coach)).toEqual(['disconnected', 'error'])
  const coordinator = services.get(SocketAuthCoordinator)
  // Tries both ways of reconnecting, the general one and the forced one for this account. Neither
  // may lead to a second join.
  coordinator.reconnectDisconnected()
  await coordinator.forceReconnect(coach.id)
  await vi.advanceTimersByTimeAsync(60_000)
  expect([stateOf(coach), joins()]).toEqual([['disconnected', 'error'], 1])
})

it('refreshes the token if the service repeatedly refuses to open a socket', async () => {
  // The fault hits three attempts to open the socket, before any join, so the service never says
  // that the token is at fault.
  running.services.faults.order({ method: 'GET', path: '/chat', times: 3, answer: 'refused' })
  await signIn(coach)
  // Moves the clock in small steps, because the pauses between the attempts run on it and their
  // length is not fixed here.
  while (refreshes() === 0) await vi.advanceTimersByTimeAsync(500)
  await vi.advanceTimersByTimeAsync(500)
  await isConnected(coach)
})

it('makes a new connection after the phone has slept', async () => {
  await signIn(coach)
  await isConnected(coach)
  // Tells the coordinator that the connection is ready, within the account's context because the
  // call takes no id.
  AccountContext.run(coach.id, () => services.get(SocketAuthCoordinator).connectionReady())
  const resume = () => {
    device.lifecycle.setVisible(false)
    device.lifecycle.setVisible(true)
  }
  resume()
  // Only the date jumps and no timer fires, as on a phone that has slept. The first return to the
  // screen comes before the jump and the second after it, so just the second can notice the lost
  // hour.
  vi.setSystemTime(Date.now() + 3_600_000)
  resume()
  await expect.poll(joins).toBe(2)
})

it('loads the state of a user, and gets live updates while the user is watched', async () => {
  await signIn(coach)
  const presence = services.get(PresenceCacheFactory)
  const cache = presence.forAccount(coach.id)
  await cache.refresh([athlete.id])
  // The athlete has not signed in yet, so the loaded state is offline. Further down, the athlete's
  // own sign-in turns it to online without another refresh.
  expect(cache.get(athlete.id)).toMatchObject({ isOnline: false, blockVerified: true })
  const stop = presence.watch(coach.id, athlete.id)
  const find = (event: string) => running.services.received.find('PUSH', event).length
  await expect.poll(() => find('presence.subscribe')).toBe(1)
  await signIn(athlete)
  await expect.poll(() => cache.get(athlete.id)?.isOnline).toBe(true)
  stop()
  await expect.poll(() => find('presence.unsubscribe')).toBe(1)

  // A new sign-in starts a new session of the socket, which subscribes to the watched user again.
  presence.watch(coach.id, athlete.id)
  // The counts are totals: 1 from the first watch, 2 from this one, and 3 once the new session has
  // subscribed by itself.
  await expect.poll(() => find('presence.subscribe')).toBe(2)
  await signIn(coach)
  await expect.poll(() => find('presence.subscribe')).toBe(3)
})

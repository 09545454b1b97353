/*
 * Runs `AuthInterceptor` against a real HTTP server on the loopback interface, which answers 200
 * or 401 by the token alone. `setUp` gives each test its own engine, token map and call log, while
 * `received` and `release` are shared by the whole file. A test sends requests through `send`,
 * which reduces answers and failures to a status, and compares the headers that arrived with the
 * logged refresh and logout calls. Because `received` is emptied before each test, the tests must
 * not run concurrently.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import type { TokenRefreshResult } from '@/application/account/token_refresh_service'
import { AccountContext, MissingAccountContextError } from '@/core/context/account_context'
import { HttpEngine } from '@/platform/http/http_engine'
import { AuthInterceptor } from './auth_interceptor'

/**
 * The `Authorization` headers that the test server has received. The server accepts only the token "new". It holds back
 * the refusal of a request for /late until `release` is called.
 */
const received: (string | undefined)[] = []
let release = () => {}
const server = createServer(({ url, headers: { authorization } }, response) => {
  received.push(authorization)
  // Without a header the optional call gives undefined, so an anonymous request is answered with
  // 401 too.
  response.statusCode = authorization?.endsWith(' new') ? 200 : 401
  // The retry for /late carries the new token, gets 200 and ends at once, so only the refusal
  // waits.
  if (url === '/late' && response.statusCode === 401) release = () => response.end()
  else response.end()
})
let origin = ''

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())
// Empties the array in place, because the server's handler keeps using this same array.
beforeEach(() => received.splice(0))

function setUp(refresh: (tokens: Map<string, string>, accountId: string) => TokenRefreshResult) {
  const tokens = new Map([
    ['a', 'old'],
    ['b', 'old'],
  ])
  const calls: string[] = []
  const engine = new HttpEngine()
  engine.interceptors.push(
    new AuthInterceptor(
      new HttpEngine(),
      {
        async renew(accountId) {
          calls.push(`refresh ${accountId}`)
          return refresh(tokens, accountId)
        },
      },
      {
        getAccessTokenFor: async (accountId) => tokens.get(accountId) ?? null,
        async logoutAccountIfCurrent(accountId, expected) {
          calls.push(`logout ${accountId}`)
          // Is false if the token has changed since the refusal. The interceptor then reads the
          // token again instead of giving up.
          return tokens.get(accountId) === expected && tokens.delete(accountId)
        },
      },
      { capture: (error) => calls.push(String(error)) },
    ),
  )
  // A failure without a response, such as a missing account, gives undefined rather than a status.
  const send = (accountId: string, path = '/', extra = {}) =>
    AccountContext.run(accountId, () => engine.send({ method: 'GET', url: origin + path, extra })).then(
      (response) => response.status,
      (error) => error.response?.status,
    )
  return { engine, tokens, calls, send }
}

const renew = (tokens: Map<string, string>, accountId: string): TokenRefreshResult => {
  tokens.set(accountId, 'new')
  return 'refreshed'
}

it('refreshes a refused token, but only for the account of the request', async () => {
  const { calls, send } = setUp(renew)
  expect(await send('b')).toBe(200)
  expect(calls).toEqual(['refresh b'])
  expect(received).toEqual(['Bearer old', 'Bearer new'])
})

it('uses the newer token if a refusal arrives after the refresh', async () => {
  const { calls, send } = setUp(renew)
  const late = send('a', '/late')
  // Waits until the server has the request with the old token. Otherwise the refresh below could
  // come first, and nothing would be refused late.
  while (received.length === 0) await new Promise((resolve) => setTimeout(resolve, 5))
  expect(await send('a')).toBe(200)
  release()
  expect(await late).toBe(200)
  // The late request was sent with "old" but finds "new" stored, so it is repeated without a
  // second refresh.
  expect(calls).toEqual(['refresh a'])
})

it.each<[what: string, refresh: typeof renew, sent: string[], calls: string[], status: number]>([
  ['the new token is refused too', () => 'refreshed', ['Bearer old', 'Bearer old'], ['refresh a'], 401],
  ['it cannot be refreshed now', () => 'temporaryFailure', ['Bearer old'], ['refresh a'], 401],
  ['the sign-in is over', () => 'rejected', ['Bearer old'], ['refresh a', 'logout a'], 401],
  [
    'the user has signed in again meanwhile',
    (tokens) => {
      // The stored token is now "new" while the logout expects "old", so the account stays and the
      // retry succeeds.
      tokens.set('a', 'new')
      return 'rejected'
    },
    ['Bearer old', 'Bearer new'],
    ['refresh a', 'logout a'],
    200,
  ],
])('refreshes only once if %s', async (_, refresh, sent, calls, status) => {
  const account = setUp(refresh)
  expect(await account.send('a')).toBe(status)
  expect(received).toEqual(sent)
  expect(account.calls).toEqual(calls)
})

it('does not change anonymous requests', async () => {
  const { calls, send } = setUp(renew)
  expect(await send('a', '/', { requiresAuth: false })).toBe(401)
  // The request is marked with no account id, so the interceptor passes the 401 on without a
  // refresh.
  expect([received, calls]).toEqual([[undefined], []])
})

it('sends nothing without an account', async () => {
  const { engine } = setUp(renew)
  // Calls the engine directly, because `send` would supply an account.
  await expect(engine.send({ method: 'GET', url: origin })).rejects.toMatchObject({
    kind: 'unknown',
    cause: expect.any(MissingAccountContextError),
  })
  expect(received).toEqual([])
})

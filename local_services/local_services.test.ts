/*
 * Runs the local services inside the test process and drives them through a `TestClient`, as an
 * app on a device would. Before each test a fresh instance starts, with a clock and a list of
 * printed lines that belong to the test, so codes and tokens can expire without waiting. Tests
 * look up sent codes with `lastCode`, order faults to break or delay answers, and check what
 * arrived in `received`. `start` replaces both `running` and `client`, so a test that needs other
 * options first closes the running instance, and the final cleanup closes the latest one.
 */
import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { LocalServicesOptions } from './local_services.ts'
import { athlete, coach } from './people/first_people.ts'
import { type RunningLocalServices, startLocalServices } from './start_local_services.ts'
import { security, TestClient } from './test_client.ts'

let running: RunningLocalServices
let client: TestClient
/**
 * In milliseconds. The services get a function that reads this variable at each call, so adding to
 * it takes effect at once, also in an instance that is already running.
 */
let clock: number
let printed: string[]

/**
 * The options come last in the spread, so a test can replace even `now` and `print`. Only the
 * newest instance stays reachable through `running`: one that was not closed before would be left
 * open.
 */
async function start(options: LocalServicesOptions = {}) {
  running = await startLocalServices({ now: () => clock, print: (line) => printed.push(line), ...options })
  client = new TestClient(running)
}

beforeEach(() => {
  // Set before `start`, because the functions passed there read both variables: a line printed
  // during the start would otherwise be pushed onto `undefined`.
  clock = Date.now()
  printed = []
  return start()
})
afterEach(() => running.close())

describe('signing in', () => {
  it('exchanges the session selector for new tokens, and refuses it once these are in use', async () => {
    const { body } = await client.verify(coach.mobile)
    expect(body).toMatchObject({ id: coach.id, mobile: coach.mobile, isTwoFactorAuthentication: false })
    expect(body.refreshToken).not.toBe(body.sessionSelector)

    // 301 seconds, one more than five minutes: the access token has expired by then, but the
    // refresh token has not.
    clock += 301_000
    expect((await client.request('GET', `${security}/UserProfile`)).status).toBe(401)
    const used = client.refreshToken
    expect((await client.refresh()).status).toBe(200)
    // Not just a check: this first request with the new access token is what ends the life of the
    // old refresh token. Until then the old one would still be accepted, as the next test shows.
    expect((await client.request('GET', `${security}/UserProfile`)).status).toBe(200)

    client.refreshToken = used
    expect((await client.refresh()).status).toBe(401)
  })

  it('accepts a refresh token again until the client uses the tokens that it got for it', async () => {
    await client.verify(coach.mobile)
    const used = client.refreshToken
    const order = { method: 'POST', path: '*/User/RefreshToken' }
    // Both answers are dropped, so the client never learns the new tokens and has to come back
    // with the old one.
    running.services.faults.order({ ...order, times: 2, answer: 'lost' })
    for (const _ of [1, 2]) await expect(client.refresh()).rejects.toThrow()
    clock += 24 * 3_600_000
    expect((await client.refresh()).status).toBe(200)
    // The tokens of this refresh are kept but not used yet, so `used` must still be accepted
    // below.
    const next = client.refreshToken
    // A request that arrives late does not invalidate the tokens that the client already has.
    client.refreshToken = used
    expect((await client.refresh()).status).toBe(200)
    client.refreshToken = next
    // The first use of `next`. It proves that the client has received its tokens, so from here on
    // `used` is refused.
    expect((await client.refresh()).status).toBe(200)
    client.refreshToken = used
    expect((await client.refresh()).status).toBe(401)
  })

  it('issues no tokens that would be unknown after a restart', async () => {
    await client.verify(coach.mobile)
    // Holds the request for 100 milliseconds, so that the restart happens while it is still being
    // handled.
    running.services.faults.order({ method: 'POST', path: '*/User/RefreshToken', delay: 100 })
    // The restart may break this request, and either outcome is fine. Without the `catch`, a
    // failure would be an unhandled rejection.
    const refreshing = client.refresh().catch(() => {})
    // Waits until the request has arrived. Restarting earlier would test only a connection that
    // fails, not a refresh that is under way.
    await vi.waitFor(() =>
      expect(running.services.received.find('POST', '*/User/RefreshToken')).toHaveLength(1),
    )
    await running.services.restart()
    await refreshing
    // Whichever token the client holds now, the old one or a new one, the restarted services must
    // know it.
    expect((await client.refresh()).status).toBe(200)
  })

  it('creates an account for a new number', async () => {
    const { body } = await client.verify('+989351234567')
    expect(body.id).toMatch(/^[0-9a-f-]{36}$/)
    expect(await client.request('GET', `${security}/UserProfile`)).toMatchObject({ status: 204 })
    expect(await client.request('GET', `/chat/api/public/profiles/${body.id}`)).toMatchObject({
      body: { user_id: body.id, name: '' },
    })
  })

  it('refuses wrong and expired codes and too many attempts, each with its own error code', async () => {
    const otpToken = await client.requestCode(coach.mobile)
    const code = running.services.lastCode(coach.mobile)
    const answer = (given: number) =>
      client
        .request('POST', `${security}/User/Authentication`, {
          mobile: coach.mobile,
          code: given,
          otpToken,
          policiesAccepted: true,
        })
        .then(({ status, body }) => [status, body.code])

    // `code - 1` is certain to be wrong. Five such attempts use up the limit, so the sixth is
    // refused although its code is right.
    for (let attempt = 0; attempt < 5; attempt += 1) {
      expect(await answer(code - 1)).toEqual([400, 'security.authentication.invalid_code'])
    }
    expect(await answer(code)).toEqual([400, 'security.authentication.otp_many_attempts'])
    // 181 seconds, just over three minutes. The expiry now takes precedence over the number of
    // attempts, so the error code changes.
    clock += 181_000
    expect(await answer(code)).toEqual([400, 'security.authentication.invalid_otp_session'])
  })

  it('asks for the two-step password, which can be reset with a code by SMS and another by e-mail', async () => {
    const twoStep = `${security}/User/UpdateTwoStepVerification`
    const email = 'niloofar@example.com'
    await client.verify(coach.mobile)
    await client.request('PUT', twoStep, { isTwoFactorAuthentication: true, newPassword: 'forgotten', email })

    // The body is the bare phone number, not an object with a `mobile` field.
    const otpToken = (await client.request('POST', `${security}/User/InitiatePasswordRecovery`, coach.mobile))
      .body
    const challenge = await client.request('POST', `${security}/User/ValidateSmsCodeForRecovery`, {
      mobile: coach.mobile,
      otpToken,
      code: running.services.lastCode(coach.mobile),
    })
    expect(challenge.body.maskedEmail).toBe('n***@example.com')
    await client.request('POST', `${security}/User/ResetPassword`, {
      mobile: coach.mobile,
      emailToken: challenge.body.emailToken,
      code: running.services.lastCode(email),
      newPassword: 'remembered',
    })

    const { body } = await client.verify(coach.mobile)
    expect(body).toMatchObject({ isTwoFactorAuthentication: true, token: '' })
    // With two-step verification the SMS code yields only a `twoFactorAuthToken`, which has to be
    // exchanged together with the password. A wrong password does not use it up: the same token
    // works in the second call.
    const enter = (password: string) =>
      client.request('POST', `${security}/User/TwoFactorAuthentication`, {
        twoFactorAuthToken: body.twoFactorAuthToken,
        password,
      })
    expect((await enter('forgotten')).body.code).toBe('security.authentication.invalid_password')
    client.keepTokens(await enter('remembered'))
    expect((await client.request('GET', `${security}/Sessions?limit=20`)).status).toBe(200)
  })
})

it('moves an account to a new phone number after both numbers were verified', async () => {
  await client.verify(coach.mobile)
  const newMobile = '+989121112233'
  const confirm = `${security}/User/ChangePhone/Confirm`
  const { body } = await client.request('POST', `${security}/User/ChangePhone/Request`, { newMobile })
  const changeToken = body.changeToken
  const current = { changeToken, otpToken: body.otpToken, code: running.services.lastCode(coach.mobile) }
  // Confirming the current number returns the `otpToken` for the new number, in the field
  // `message`. The `changeToken` stays the same and ties the two steps together.
  const otpToken = (await client.request('POST', confirm, current)).body.message
  const next = { changeToken, otpToken, code: running.services.lastCode(newMobile) }
  expect((await client.request('POST', confirm, next)).status).toBe(200)
  expect((await client.verify(newMobile)).body.id).toBe(coach.id)
})

it('signs out another device, and the device on which the account is deleted', async () => {
  const other = new TestClient(running)
  await client.verify(coach.mobile)
  await other.verify(coach.mobile)
  const { items } = (await client.request('GET', `${security}/Sessions?limit=20`)).body
  // The list is requested by `client`, so the session that is not current is that of `other`.
  const session = Array.isArray(items) && items.find(({ isCurrent }) => !isCurrent)
  await client.request('POST', `${security}/Sessions/${session.id}/Revoke`, { loginId: session.loginId })
  expect((await other.refresh()).status).toBe(401)

  const { otpToken } = (await client.request('POST', `${security}/User/DeleteAccount/RequestOtp`)).body
  const code = running.services.lastCode(coach.mobile)
  expect((await client.request('DELETE', `${security}/User/DeleteAccount`, { otpToken, code })).status).toBe(
    204,
  )
  expect((await client.refresh()).status).toBe(401)
  // The number is free again after the deletion, so signing in with it creates a different
  // account.
  expect((await client.verify(coach.mobile)).body.id).not.toBe(coach.id)
})

it('keeps the earlier public keys of a user who changes the key, but not the backup of the private key', async () => {
  const identity = `${security}/UserIdentity`
  const first = `${'A'.repeat(43)}=`
  // 32 bytes make 43 base64 characters and one `=`. The last character carries only 4 bits of
  // data, so its lowest two bits must be zero: `A` fits, whereas a 43rd `B` would leave a bit
  // over.
  const second = `${'B'.repeat(42)}A=`
  await client.verify(coach.mobile)
  expect(await client.request('GET', `${identity}/PrivateKey`)).toMatchObject({
    status: 400,
    body: { code: 'security.user_identity.not_found' },
  })
  await client.request('POST', `${identity}/Create`, { publicKey: first })
  await client.request('PUT', `${identity}/EncryptedPrivateKey`, {
    encryptedPrivateKey: 'djIk',
    salt: 'c2FsdA==',
  })
  expect((await client.request('GET', `${identity}/PrivateKey`)).body).toMatchObject({
    version: 1,
    salt: 'c2FsdA==',
  })
  // Raises the version from 1 to 2. The backup belonged to the first key, so its salt is gone
  // afterwards.
  await client.request('PUT', `${identity}/ChangeKey`, { publicKey: second })
  expect((await client.request('GET', `${identity}/PrivateKey`)).body).toMatchObject({
    version: 2,
    salt: null,
  })
  const earlier = await client.request('GET', `${identity}/PublicKey/${coach.id}?version=1`)
  expect(earlier.body.publicKey).toBe(first)
})

it('refuses a misspelt field and says which', async () => {
  await client.verify(coach.mobile)
  const { status } = await client.request('PUT', '/chat/api/profile', { fullName: 'x', bio: null })
  expect(status).toBe(400)
  // The client gets just the status checked above; the name of the wrong field is looked for in
  // the terminal line.
  expect(printed.at(-1)).toContain('unknown fields: fullName')
  expect((await client.request('GET', '/chat/api/no/such/thing')).status).toBe(404)
  expect(printed.at(-1)).toBe('No local service answers GET /chat/api/no/such/thing')
})

it('stores a submission once, even if it is repeated because the first answer was lost', async () => {
  const path = '/platform/api/v1/Help/support'
  const submission = {
    type: 'Problem',
    subject: 'Timer',
    description: 'It stops.',
    submissionKey: randomUUID(),
    appVersion: '1.0.0',
    clientPlatform: 'android',
  }
  await client.verify(athlete.mobile)
  // The submission is stored, but its answer never reaches the client.
  running.services.faults.order({ method: 'POST', path, answer: 'lost' })
  await expect(client.request('POST', path, submission)).rejects.toThrow()
  expect((await client.request('POST', path, submission)).status).toBe(204)
  // The same key with different content is a conflict, not a repetition, which is the rule that
  // `once` keeps too.
  expect((await client.request('POST', path, { ...submission, subject: 'Other' })).status).toBe(409)
  expect((await client.request('GET', `${path}?page=1`)).body.items).toHaveLength(1)
})

describe('faults that a test orders', () => {
  const path = '/security/api/v1/Geography/Country'

  it('affect only matching requests, and only as many as ordered', async () => {
    const { faults, received } = running.services
    // Orders that match the same request are used up in the sequence in which they were given:
    // this one answers the first two GET requests, and each of the following three answers one.
    faults.order({
      method: 'GET',
      path: '*/Geography/*',
      times: 2,
      answer: { status: 503, body: { code: 'busy' } },
    })
    faults.order({ method: 'GET', path, answer: 'nonsense' })
    faults.order({ method: 'GET', path, answer: 'refused' })
    faults.order({ method: 'GET', path, delay: 60 })
    // The method differs, so this request uses up no order. It gets the ordinary 404, and the next
    // GET still meets the first order.
    expect((await client.request('POST', path, {})).status).toBe(404)
    expect(await client.request('GET', path)).toEqual({ status: 503, body: { code: 'busy' } })
    expect((await client.request('GET', path)).status).toBe(503)
    expect(await client.request('GET', path)).toMatchObject({ status: 200, body: { text: /^<!doctype/ } })
    await expect(client.request('GET', path)).rejects.toThrow()
    const started = performance.now()
    expect((await client.request('GET', path)).body).toHaveLength(2)
    // The ordered delay is 60 milliseconds; the lower limit leaves room for inexact timers.
    expect(performance.now() - started).toBeGreaterThan(50)
    // The refused request is recorded too, but without a status, because it was never answered.
    // The POST is missing since `find` compares the method.
    expect(received.find('GET', path).map(({ status }) => status)).toEqual([503, 503, 200, undefined, 200])
  })

  it('can be ordered over HTTP, but not for paths that belong to no service', async () => {
    const order = { method: 'GET', path, answer: { status: 429, body: { code: 'slow_down' } } }
    await client.request('POST', '/local-services/faults', order)
    expect((await client.request('GET', path)).status).toBe(429)
    // This path has neither the prefix of a service nor a leading `*`, so the order could never
    // match and is refused at once.
    const astray = await client.request('POST', '/local-services/faults', {
      method: 'GET',
      path: 'Geography',
    })
    expect(astray.status).toBe(400)
  })
})

it('serves a production build beside the services, compressed as on a web host', async () => {
  const clientFolder = mkdtempSync(join(tmpdir(), 'client-'))
  try {
    writeFileSync(join(clientFolder, 'index.html'), '<!doctype html>')
    writeFileSync(join(clientFolder, 'engine.wasm'), '')
    // 19,000 characters of repeated text, so that compressing it is worthwhile.
    writeFileSync(join(clientFolder, 'application.js'), '// again and again\n'.repeat(1000))
    await running.close()
    await start({ clientFolder })
    const page = await fetch(running.origin)
    expect(page.headers.get('content-security-policy')).toBe("frame-ancestors 'none'")
    const engine = await fetch(`${running.origin}/engine.wasm`)
    expect(engine.headers.get('content-type')).toBe('application/wasm')
    const script = await fetch(`${running.origin}/application.js`)
    expect(script.headers.get('content-encoding')).toBe('gzip')
    // `fetch` has already decompressed the body, although the header still names the encoding.
    expect(await script.text()).toContain('// again')
    expect((await client.request('GET', '/security/api/v1/Geography/Country')).status).toBe(200)
  } finally {
    rmSync(clientFolder, { recursive: true })
  }
})

it('remembers people and their sign-ins over a restart when it is given a folder', async () => {
  const stateFolder = mkdtempSync(join(tmpdir(), 'local-services-'))
  try {
    await running.close()
    await start({ stateFolder })
    // `verify` leaves the tokens in the client, so they are taken from there and not from its
    // result.
    const { accessToken, refreshToken } = await client.verify(athlete.mobile).then(() => client)
    await client.request('PUT', '/chat/api/profile', { full_name: null, bio: 'دونده' })

    await running.close()
    await start({ stateFolder })
    // `start` has made a new client that is not signed in. It gets the tokens from before the
    // restart, which only services that remember the session will accept.
    Object.assign(client, { accessToken, refreshToken })
    expect((await client.refresh()).status).toBe(200)
    expect((await client.request('GET', `/chat/api/public/profiles/${athlete.id}`)).body).toMatchObject({
      name: athlete.name,
      bio: 'دونده',
    })
  } finally {
    rmSync(stateFolder, { recursive: true })
  }
})

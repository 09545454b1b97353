/*
 * Runs the live chat connection end to end: joins, pushes, token expiry, presence, ordered faults
 * and a restart. Services start before each test and close after it, so the shared `running`
 * belongs to one test at a time. Signed-in devices push events over their sockets, while
 * `running.services` brings about what a client cannot, such as a fault.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { athlete, coach } from './people/first_people.ts'
import { type RunningLocalServices, startLocalServices } from './start_local_services.ts'
import { connect, signInDevice, TestSocket } from './test_socket.ts'

let running: RunningLocalServices

beforeEach(async () => {
  running = await startLocalServices({ print: () => undefined })
})
afterEach(() => running.close())

const ok = { status: 'ok', response: {} }
const refused = (reason: string) => ({ status: 'error', response: { reason } })

it('lets users join only their own channel, and only with a valid token', async () => {
  const { client } = await signInDevice(running, coach)
  // The handshake only needs some token to be present; the join checks it. 'nonsense' matches no
  // session, so the refusal arrives as a reply.
  expect(await new TestSocket(running, coach.id, 'nonsense').join()).toEqual(refused('unauthorized'))
  const curious = new TestSocket(running, coach.id, client.accessToken)
  // Token and user id belong together here, so only the foreign topic can cause this refusal.
  expect(await curious.join(`user:${athlete.id}`)).toEqual(refused('forbidden'))
})

it('answers heartbeats, and refuses unknown events and invalid payloads', async () => {
  const { socket } = await signInDevice(running, coach)
  expect(await socket.push('heartbeat', {}, 'phoenix')).toEqual(ok)
  expect(await socket.push('no.such.event', {})).toEqual(refused('unknown_event'))
  expect(await socket.push('message.action', { type: 'typing' })).toEqual(refused('invalid_request'))
})

it('disconnects a client whose access token has expired, and lets it return with a new one', async () => {
  const { client, socket } = await signInDevice(running, coach)
  running.services.expireTokens(coach.id)
  expect(await socket.next('auth.token_expired')).toEqual({})
  await socket.closed()
  await client.refresh()
  await connect(running, coach.id, client)
})

it('tells subscribers when a user comes online, but shows users who have blocked them as offline', async () => {
  const { client, socket } = await signInDevice(running, coach)
  const snapshot = await socket.ask('presence.subscribe', { userIds: [athlete.id] }, 'presence.snapshot')
  // `lastSeen` is written when a device detaches, so it stays null until the athlete has
  // disconnected once.
  expect(snapshot).toMatchObject({ states: [{ userId: athlete.id, isOnline: false, lastSeen: null }] })

  const other = await signInDevice(running, athlete)
  expect(await socket.next('presence.changed')).toEqual({
    forUserId: coach.id,
    userId: athlete.id,
    isOnline: true,
    lastSeen: null,
  })

  await other.client.request('POST', `/chat/api/blocks/${coach.id}`)
  expect(await socket.next('user.block.changed')).toEqual({
    forUserId: coach.id,
    peerUserId: athlete.id,
    hasBlockedMe: true,
  })
  // The test has not closed the athlete's socket, so it is the block that turns `isOnline` to
  // false here.
  const { body } = await client.request('POST', '/chat/api/users/state', { userIds: [athlete.id] })
  expect(body).toMatchObject({ states: [{ isOnline: false, hasBlockedMe: true, iBlockedPeer: false }] })
})

describe('faults that a test orders', () => {
  const action = { receiverUserId: athlete.id, type: 'typing' }

  it.each([
    // What arrives: the action at the other device, the reply at the sender, a later event at the sender.
    { answer: 'refused', arrives: [false, false, false] },
    { answer: 'lost', arrives: [true, false, false] },
    { answer: 'cut', arrives: [true, true, false] },
    { answer: 'silent', arrives: [false, false, true] },
    { answer: { status: 409, body: { reason: 'busy', retryAfterMs: 2000 } }, arrives: [false, true, true] },
  ] as const)('$answer', async ({ answer, arrives }) => {
    const { socket } = await signInDevice(running, coach)
    const other = await signInDevice(running, athlete)
    // Without `times` the order applies once, so it is used up by the single action below.
    running.services.faults.order({ method: 'PUSH', path: 'message.action', answer })
    let reply: unknown
    // Not awaited, because `refused`, `lost` and `silent` give no reply to wait for.
    socket.push('message.action', action).then((given) => {
      reply = given
    })
    if (arrives[2]) await socket.push('presence.subscribe', { userIds: [] })
    else await socket.closed()
    // A round trip on the other device: a WebSocket keeps messages in order, so an action sent to
    // it before this reply is already in `events`.
    await other.socket.push('presence.subscribe', { userIds: [] })

    const reached = other.socket.events.some(([event]) => event === 'receive.message.action')
    const eventArrived = socket.events.some(([event]) => event === 'presence.snapshot')
    // `reply` stays undefined unless an answer came. With `lost`, the athlete gets the action, but
    // the coach's socket closes without reply or snapshot: [true, false, false].
    expect([reached, reply !== undefined, eventArrived]).toEqual(arrives)
    if (typeof answer === 'object') expect(reply).toEqual({ status: 'error', response: answer.body })
  })

  it('can keep an event from reaching its device', async () => {
    const { socket } = await signInDevice(running, coach)
    running.services.faults.order({ method: 'EVENT', path: 'presence.snapshot', answer: 'silent' })
    await socket.push('presence.subscribe', { userIds: [] })
    // The first snapshot used up the order. The athlete's id tells this second one apart from it.
    await socket.push('presence.subscribe', { userIds: [athlete.id] })
    expect(await socket.next('presence.snapshot')).toMatchObject({ states: [{ userId: athlete.id }] })
  })
})

it('keeps its state over a restart, and serves nobody in between', async () => {
  const { client, socket } = await signInDevice(running, coach)
  const back = running.services.restart({ downFor: 100 })
  // `back` is not awaited yet, so the next request falls into the downtime. Waiting for the socket
  // to close first makes sure that the shutdown has begun.
  await socket.closed()
  await expect(client.request('GET', '/chat/api/blocks')).rejects.toThrow()
  await back
  expect((await client.request('GET', '/chat/api/blocks')).status).toBe(200)
  await connect(running, coach.id, client)
})

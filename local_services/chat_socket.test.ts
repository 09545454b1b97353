import { afterEach, beforeEach, expect, it } from 'vitest'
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

it('lets a user join the own channel only, with a token that works', async () => {
  const { client } = await signInDevice(running, coach)
  expect(await new TestSocket(running, coach.id, 'nonsense').join()).toEqual(refused('unauthorized'))
  const curious = new TestSocket(running, coach.id, client.accessToken)
  expect(await curious.join(`user:${athlete.id}`)).toEqual(refused('forbidden'))
})

it('answers heartbeats, and refuses what it does not know', async () => {
  const { socket } = await signInDevice(running, coach)
  expect(await socket.push('heartbeat', {}, 'phoenix')).toEqual(ok)
  expect(await socket.push('no.such.event', {})).toEqual(refused('unknown_event'))
  expect(await socket.push('message.action', { type: 'typing' })).toEqual(refused('invalid_request'))
})

it('parts from a client whose token has expired', async () => {
  const { client, socket } = await signInDevice(running, coach)
  running.services.expireTokens(coach.id)
  expect(await socket.next('auth.token_expired')).toEqual({})
  await socket.closed()
  await client.refresh()
  await connect(running, coach.id, client)
})

it('tells followers who comes, unless they were blocked', async () => {
  const { client, socket } = await signInDevice(running, coach)
  const snapshot = await socket.ask('presence.subscribe', { userIds: [athlete.id] }, 'presence.snapshot')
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
  const { body } = await client.request('POST', '/chat/api/users/state', { userIds: [athlete.id] })
  expect(body).toMatchObject({ states: [{ isOnline: false, hasBlockedMe: true, iBlockedPeer: false }] })
})

it('refuses a push as ordered', async () => {
  const { socket } = await signInDevice(running, coach)
  const body = { reason: 'busy', retryAfterMs: 2000 }
  running.services.faults.order({ method: 'PUSH', path: 'presence.subscribe', answer: { status: 409, body } })
  expect(await socket.push('presence.subscribe', { userIds: [] })).toEqual({
    status: 'error',
    response: body,
  })
  expect(running.services.received.find('PUSH', 'presence.*')).toHaveLength(1)
})

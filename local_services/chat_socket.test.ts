import { once } from 'node:events'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { athlete, coach } from './people/first_people.ts'
import { type RunningLocalServices, startLocalServices } from './start_local_services.ts'
import { TestClient } from './test_client.ts'

let running: RunningLocalServices

beforeEach(async () => {
  running = await startLocalServices({ print: () => undefined })
})
afterEach(() => running.close())

/** A socket whose frames are awaited one by one. */
class TestSocket {
  readonly frames: unknown[][] = []
  private readonly socket: WebSocket

  constructor(
    private readonly userId: string,
    token: string,
  ) {
    const query = new URLSearchParams({ token, user_id: userId, vsn: '2.0.0' })
    this.socket = new WebSocket(`${running.origin.replace('http', 'ws')}/chat?${query}`)
    this.socket.on('message', (data) => this.frames.push(JSON.parse(data.toString())))
  }

  opened = () => once(this.socket, 'open')
  closed = () => expect.poll(() => this.socket.readyState).toBe(WebSocket.CLOSED)

  push(event: string, payload: object, topic = `user:${this.userId}`) {
    this.socket.send(JSON.stringify(['1', '7', topic, event, payload]))
  }

  /** The next frame without its references. */
  async next(): Promise<unknown[]> {
    await expect.poll(() => this.frames.length).toBeGreaterThan(0)
    return this.frames.shift()?.slice(2) ?? []
  }

  async join(topic?: string) {
    await this.opened()
    this.push('phx_join', { recoveryVersion: 2, mutationVersion: 1, receiptBatchSize: 100 }, topic)
    const [, , payload] = await this.next()
    return payload
  }
}

async function connect({ id, mobile }: typeof coach) {
  const client = new TestClient(running)
  await client.verify(mobile)
  const socket = new TestSocket(id, client.accessToken)
  expect(await socket.join()).toEqual({ status: 'ok', response: {} })
  return { client, socket }
}

it('lets a user join the own channel only, with a token that works', async () => {
  const { client } = await connect(coach)
  const refused = (reason: string) => ({ status: 'error', response: { reason } })
  expect(await new TestSocket(coach.id, 'nonsense').join()).toEqual(refused('unauthorized'))
  const curious = new TestSocket(coach.id, client.accessToken)
  expect(await curious.join(`user:${athlete.id}`)).toEqual(refused('forbidden'))
})

it('answers heartbeats and what a client asks before it counts as connected', async () => {
  const { socket } = await connect(coach)
  const topic = `user:${coach.id}`
  const ok = [topic, 'phx_reply', { status: 'ok', response: {} }]
  socket.push('heartbeat', {}, 'phoenix')
  expect(await socket.next()).toEqual(['phoenix', ...ok.slice(1)])

  const sessionId = `${coach.id}::1`
  const forUserId = coach.id
  socket.push('chat.conversation.changes.request', { sessionId })
  expect(await socket.next()).toEqual(ok)
  const changes = { sessionId, forUserId, events: [], hasMore: false }
  expect(await socket.next()).toEqual([topic, 'chat.conversation.changes.response', changes])

  socket.push('sync.offline.messages.request', { sessionId })
  expect(await socket.next()).toEqual(ok)
  const completed = { sessionId, forUserId, success: true }
  expect(await socket.next()).toEqual([topic, 'sync.offline.messages.completed', completed])

  socket.push('no.such.event', {})
  expect(await socket.next()).toEqual([
    topic,
    'phx_reply',
    { status: 'error', response: { reason: 'unknown_event' } },
  ])
})

it('parts from a client whose token has expired', async () => {
  const { client, socket } = await connect(coach)
  running.services.expireTokens(coach.id)
  expect(await socket.next()).toEqual([`user:${coach.id}`, 'auth.token_expired', {}])
  await socket.closed()
  await client.refresh()
  expect(await new TestSocket(coach.id, client.accessToken).join()).toMatchObject({ status: 'ok' })
})

describe('presence', () => {
  it('tells followers who comes, unless they were blocked', async () => {
    const { client, socket } = await connect(coach)
    socket.push('presence.subscribe', { userIds: [athlete.id] })
    await socket.next()
    const [, , snapshot] = await socket.next()
    expect(snapshot).toMatchObject({ states: [{ userId: athlete.id, isOnline: false, lastSeen: null }] })

    const other = await connect(athlete)
    const [, event, changed] = await socket.next()
    expect([event, changed]).toEqual([
      'presence.changed',
      { forUserId: coach.id, userId: athlete.id, isOnline: true, lastSeen: null },
    ])

    await other.client.request('POST', `/chat/api/blocks/${coach.id}`)
    const [, , block] = await socket.next()
    expect(block).toEqual({ forUserId: coach.id, peerUserId: athlete.id, hasBlockedMe: true })
    const { body } = await client.request('POST', '/chat/api/users/state', { userIds: [athlete.id] })
    expect(body).toMatchObject({ states: [{ isOnline: false, hasBlockedMe: true, iBlockedPeer: false }] })
  })
})

it('refuses a push as ordered', async () => {
  const { socket } = await connect(coach)
  const body = { reason: 'busy', retryAfterMs: 2000 }
  running.services.faults.order({ method: 'PUSH', path: 'presence.subscribe', answer: { status: 409, body } })
  socket.push('presence.subscribe', { userIds: [] })
  expect((await socket.next())[2]).toEqual({ status: 'error', response: body })
  expect(running.services.received.find('PUSH', 'presence.*')).toHaveLength(1)
})

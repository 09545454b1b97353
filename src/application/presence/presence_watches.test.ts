/*
 * Runs the watches on a real socket session with a fake connection and checks both directions: the
 * packets that go out and the presence that is let through to the cache. Packets go out
 * asynchronously, so the test polls for them. Incoming events are pushed into the connection's
 * stream, and their effect is checked at once.
 */
import { Subject } from 'rxjs'
import { beforeEach, expect, it, vi } from 'vitest'
import type { IncomingEvent } from '@/application/socket/incoming_event'
import { PendingSeenSession } from '@/application/socket/pending_seen_session'
import type { SendPacket } from '@/application/socket/send_transport'
import { type SocketConnectionState, UserSocketConnection } from '@/application/socket/user_socket_connection'
import { UserSocketSession } from '@/application/socket/user_socket_session'
import { DefaultGuard } from '@/core/errors/default_guard'
import { PresenceWatches } from './presence_watches'

class TestConnection extends UserSocketConnection {
  readonly isSilent = false
  readonly state = 'connected'
  readonly connectionStateStream = new Subject<SocketConnectionState>()
  readonly incomingEvents = new Subject<IncomingEvent>()
  readonly sent: string[] = []
  async connect() {}
  async send({ event, payload }: SendPacket) {
    const { userIds } = payload as { userIds: string[] }
    // Keeps the event, the group size and the first user, such as `presence.subscribe 15 u15`,
    // which is enough to tell the groups apart.
    this.sent.push(`${event} ${userIds.length} ${userIds[0]}`)
  }
  dispose() {}
}

const recordPresence = vi.fn()
const capture = vi.fn()
let session: UserSocketSession
let watches: PresenceWatches

beforeEach(() => {
  // The mocks are shared by the tests, so calls from an earlier one would otherwise count.
  vi.clearAllMocks()
  session = new UserSocketSession('me')
  watches = new PresenceWatches(
    'me',
    { recordPresence, setConnected: vi.fn() },
    new DefaultGuard({ capture }),
  )
  watches.attach(session)
})

function connect() {
  const connection = new TestConnection()
  session.bind(connection)
  return connection
}

it('subscribes to the first hundred watched users on each connection, fifteen at a time', async () => {
  const stops = Array.from({ length: 102 }, (_, index) => watches.watch(`u${index}`))
  const sent = ['u0', 'u15', 'u30', 'u45', 'u60', 'u75'].map((first) => `presence.subscribe 15 ${first}`)
  // Six packets of 15 make 90, so the seventh carries 10; `u100` and `u101` have to wait.
  sent.push('presence.subscribe 10 u90')
  const first = connect()
  await expect.poll(() => first.sent).toEqual(sent)
  // `u1` is watched twice, so it remains when one of these watches ends.
  watches.watch('u1')
  for (const stop of stops.slice(0, 2)) stop()
  stops[0]?.()
  // With `u0` gone, `u100` moves up into the first hundred.
  await expect
    .poll(() => first.sent.slice(7))
    .toEqual(['presence.unsubscribe 1 u0', 'presence.subscribe 1 u100'])
  session.bind(null)
  const second = connect()
  // Subscriptions do not carry over to a new connection, so all 100 users go out again in 7
  // packets.
  await expect.poll(() => second.sent.length).toBe(7)
  expect(capture).not.toHaveBeenCalled()
})

it('accepts the presence of watched users only, and no snapshot that is larger than a request', () => {
  watches.watch('sara')
  const { incomingEvents } = connect()
  // The account's own ID comes before the payload, so a test can override it.
  const tell = (event: string, payload: object) =>
    incomingEvents.next({
      event,
      payload: { forUserId: 'me', ...payload },
      liveReceiptArrivalMillis: null,
      monotonicReceivedMillis: null,
      pendingSeenSession: new PendingSeenSession('me', () => true),
    })
  const row = { userId: 'sara', isOnline: true, lastSeen: null }
  tell('presence.changed', { ...row, forUserId: 'other' })
  tell('presence.changed', { ...row, userId: 'reza' })
  tell('presence.changed', { ...row, isOnline: 1 })
  tell('presence.snapshot', { states: Array(16).fill(row) })
  expect(recordPresence).not.toHaveBeenCalled()
  // One unreadable row does not cost the others in the snapshot.
  tell('presence.snapshot', { states: [null, row] })
  expect(recordPresence.mock.calls).toEqual([['sara', true, null]])
})

/*
 * Drives PhoenixUserSocketConnection against a PhoenixTestServer, with the global WebSocket
 * replaced by NodeWebSocket. Timers are fake, so limits of 10 and 45 seconds pass at once, while
 * messages still need real time to arrive. That is why the tests poll for what the server or a
 * subscriber has received before they go on.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { EventGateServiceImpl } from '@/application/socket/event_gate_service_impl'
import type { IncomingEvent } from '@/application/socket/incoming_event'
import { PendingSeenSession } from '@/application/socket/pending_seen_session'
import { AccountContext } from '@/core/context/account_context'
import { NodeWebSocket, PhoenixTestServer } from '@/platform/socket/phoenix_test_server'
import { PhoenixUserSocketConnection } from './phoenix_user_socket_connection'

const topic = 'user:me'
const session = new PendingSeenSession('me', () => true)
/**
 * Reads `connection` only when called, so it uses the one that `beforeEach` has made for the
 * current test.
 */
const connect = () => AccountContext.run('me', () => connection.connect('token'))
let server: PhoenixTestServer
let gate: EventGateServiceImpl
let connection: PhoenixUserSocketConnection

beforeEach(async () => {
  vi.stubGlobal('WebSocket', NodeWebSocket)
  // Only the listed functions are faked. Others, such as setImmediate and queueMicrotask, stay
  // real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  server = await PhoenixTestServer.start()
  const { address } = server
  gate = new EventGateServiceImpl()
  // The two clocks return different constants, 1 and 2, so a test can tell which of them a
  // recorded time came from.
  connection = new PhoenixUserSocketConnection(session, {
    endpoint: () => address,
    gate,
    time: { now: () => 1 },
    monotonicClock: { elapsedMilliseconds: 2 },
  })
})

afterEach(() => {
  connection.dispose()
  server.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// "401 or 403" gives "forbidden" because that word is looked for first. The user ID in the fourth
// case is not among the fields examined, and "id_5403" splits into "id" and "5403", which is not
// the word "403".
it.each([
  [{ reason: 'unauthorized' }, 'unauthorized'],
  [{ code: 401 }, 'unauthorized'],
  [{ status: '401 or 403' }, 'forbidden'],
  [{ reason: 'no room', userId: 'forbidden-403' }, 'error'],
  [{ reason: 'id_5403 is busy' }, 'error'],
])('after a join that is refused with %j, the state is %s', async (response, state) => {
  // Stops the server from answering the join by itself, so that the test can send the refusal.
  server.answered.clear()
  const connecting = connect()
  await expect.poll(() => server.received.length).toBe(1)
  server.reply(server.received[0], 'error', response)
  await expect(connecting).rejects.toThrow('socket_connection_failed')
  expect(connection.state).toBe(state)
})

it.each([
  ['answer', () => server.answered.clear()],
  ['open a socket', () => server.close()],
])('gives up after 10 seconds if the service does not %s', async (_, refuse) => {
  refuse()
  const connecting = connect()
  // The limit already runs when `connect` returns its promise, so the clock can be advanced at
  // once. One millisecond before the limit the state must still be "connecting".
  vi.advanceTimersByTime(9_999)
  expect(connection.state).toBe('connecting')
  vi.advanceTimersByTime(1)
  await expect(connecting).rejects.toThrow('socket_connection_failed')
  expect(connection.state).toBe('error')
})

it.each([
  ['send.message', 'ok', { blocked: false }, undefined],
  ['send.message', 'ok', { blocked: true }, { reason: 'blocked', outcomeUnknown: false }],
  ['chat.mutate', 'ok', { blocked: true }, undefined],
  ['chat.mutate', 'error', {}, { reason: 'push_failed', outcomeUnknown: false, retryAfterMs: null }],
  [
    'chat.mutate',
    'error',
    { reason: 'busy', retryAfterMs: 90_000 },
    { reason: 'busy', retryAfterMs: 60_000 },
  ],
  [
    'chat.mutate',
    'error',
    { outcome: 'unknown', retryAfterMs: 1.5 },
    { outcomeUnknown: true, retryAfterMs: null },
  ],
])('resolves or rejects by the reply to %s: %s %j', async (event, status, response, expected) => {
  await connect()
  const sent = connection.send({ topic, event, payload: {} }).catch((error) => ({ ...error }))
  // The join was the first message, so the push is the second one, at index 1.
  await expect.poll(() => server.received.length).toBe(2)
  server.reply(server.received[1], status, response)
  if (expected) expect(await sent).toMatchObject(expected)
  else expect(await sent).toBeUndefined()
})

it('waits longer for the clearing of a conversation, but for nothing after the connection has ended', async () => {
  await connect()
  const outcomes: string[] = []
  const send = (action: string) =>
    connection
      .send({ topic, event: 'chat.mutate', payload: { action } })
      .catch(({ reason, outcomeUnknown }) => outcomes.push(`${action} ${reason} ${outcomeUnknown}`))
  const sent = [send('edit'), send('clear')]
  // This is far beyond the 10 seconds of the edit, but one millisecond short of the 45 seconds for
  // clearing. The clearing is therefore still waiting when the server closes.
  vi.advanceTimersByTime(44_999)
  await sent[0]
  server.close()
  await sent[1]
  expect(outcomes).toEqual(['edit timeout true', 'clear connection_closed true'])
  await expect(connection.send({ topic, event: 'late', payload: {} })).rejects.toThrow(
    'Socket not connected for ownerId=me',
  )
})

it('records when a receipt arrived, and whether it was live', async () => {
  const events: IncomingEvent[] = []
  connection.incomingEvents.subscribe((event) => events.push(event))
  await connect()
  const receive = async (event: string, payload: unknown) => {
    // The array follows Phoenix's message format: join reference, reference, topic, event and
    // payload. The reference is null because the server sends this without being asked.
    server.send(['1', null, topic, event, payload])
    await expect.poll(() => events.length).toBe(1)
    // Taking the event out empties the list, so the next poll waits for a new event.
    const { liveReceiptArrivalMillis, monotonicReceivedMillis } = events.pop() ?? {}
    return [liveReceiptArrivalMillis, monotonicReceivedMillis]
  }
  // The gate is not open yet, so the receipt is not live, although the monotonic time is recorded
  // all the same.
  expect(await receive('seen.message', { seenDateTime: 3 })).toEqual([null, 2])
  AccountContext.run('me', () => gate.updateState('open'))
  expect(await receive('seen.message', { seenDateTime: 3 })).toEqual([1, 2])
  // The text "3" is not an integer, so no monotonic time is recorded. "receive.message" gets none
  // either, because it is not a receipt.
  expect(await receive('delivery.message', { seenDateTime: '3' })).toEqual([null, null])
  expect(await receive('receive.message', { seenDateTime: 3 })).toEqual([null, null])
  expect(await receive('delivery.message', 'nothing')).toEqual([null, null])
})

it('stays unauthorized if the service closes the socket afterwards', async () => {
  const states: string[] = []
  connection.connectionStateStream.subscribe((state) => states.push(state))
  connection.incomingEvents.subscribe(({ event }) => states.push(event))
  await connect()
  server.send(['1', null, topic, 'auth.token_expired', {}])
  server.close()
  // The closing adds no "disconnected", and the expired token is not passed on as an incoming
  // event, as its name would show up here.
  await expect.poll(() => states).toEqual(['connecting', 'connected', 'unauthorized'])
})

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PhoenixSocket } from './phoenix_socket'
import { NodeWebSocket, PhoenixTestServer } from './phoenix_test_server'

let server: PhoenixTestServer
let socket: PhoenixSocket

beforeEach(async () => {
  vi.stubGlobal('WebSocket', NodeWebSocket)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  server = await PhoenixTestServer.start()
  socket = new PhoenixSocket(server.address)
  expect(await socket.opened).toBe(true)
})

afterEach(() => {
  socket.close()
  server.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const ended = () => new Promise<void>((resolve) => socket.messages$.subscribe({ complete: resolve }))

it('joins a channel, pushes messages, and emits what arrives on that channel', async () => {
  expect(await socket.join('user:a', { version: 2 })).toEqual({ status: 'ok', response: {} })
  const arrived: unknown[] = []
  socket.messages$.subscribe((message) => arrived.push(message))

  const answers = [socket.push('user:a', 'first', {}), socket.push('user:a', 'second', {})]
  await expect
    .poll(() => server.received)
    .toEqual([
      ['1', '1', 'user:a', 'phx_join', { version: 2 }],
      ['1', '2', 'user:a', 'first', {}],
      ['1', '3', 'user:a', 'second', {}],
    ])
  server.send([null, null, 'user:b', 'stranger', {}])
  server.send(['1', null, 'user:a', 'news', { n: 1 }])
  server.reply(server.received[2], 'error', { reason: 'busy' })
  server.reply(server.received[1], 'ok')
  expect(await Promise.all(answers)).toEqual([
    { status: 'ok', response: {} },
    { status: 'error', response: { reason: 'busy' } },
  ])
  expect(arrived).toEqual([{ topic: 'user:a', event: 'news', payload: { n: 1 } }])
})

it('ends a push with a timeout if it is not answered in time', async () => {
  const answers = [socket.push('user:a', 'slow', {}, 45_000), socket.push('user:a', 'quick', {})]
  vi.advanceTimersByTime(10_000)
  expect(await answers[1]).toEqual({ status: 'timeout' })
  vi.advanceTimersByTime(35_000)
  expect(await answers[0]).toEqual({ status: 'timeout' })
})

it.each([
  ['the other side is gone', () => server.close()],
  ['its channel crashes', () => server.send(['1', '1', 'user:a', 'phx_error', {}])],
  ['it cannot read a frame', () => server.send('<!doctype html>')],
  ['a heartbeat stays unanswered', () => vi.advanceTimersByTime(40_000)],
])('closes, and ends all waiting pushes, when %s', async (_, happen) => {
  await socket.join('user:a', {})
  const answer = socket.push('user:a', 'slow', {}, 60_000)
  happen()
  await ended()
  expect(await answer).toEqual({ status: 'closed' })
  expect(await socket.push('user:a', 'late', {})).toEqual({ status: 'closed' })
})

it('stays open as long as its heartbeats are answered', async () => {
  server.answered.add('heartbeat')
  for (const beats of [1, 2, 3]) {
    vi.advanceTimersByTime(30_000)
    // When this reply has arrived, so has the one to the heartbeat.
    expect(await socket.join('user:a', {})).toMatchObject({ status: 'ok' })
    expect(server.received.filter(([, , topic]) => topic === 'phoenix')).toHaveLength(beats)
  }
})

it('closes a connection that has been silent for long, because the device was asleep', async () => {
  vi.setSystemTime(Date.now() + 39_000)
  expect(socket.isSilent).toBe(false)
  vi.setSystemTime(Date.now() + 3_600_000)
  expect(socket.isSilent).toBe(true)
  vi.advanceTimersByTime(30_000)
  await ended()
})

it('resolves `opened` with false if the connection fails', async () => {
  const { address } = server
  server.close()
  expect(await new PhoenixSocket(address).opened).toBe(false)
})

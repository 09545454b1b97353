import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type WebSocket, WebSocketServer } from 'ws'
import { NodeWebSocket } from './node_web_socket'
import { PhoenixSocket } from './phoenix_socket'

let server: WebSocketServer
let socket: PhoenixSocket
let peer: WebSocket
let received: unknown[][]
/** What the server answers by itself. */
let answered: unknown[]

beforeEach(async () => {
  vi.stubGlobal('WebSocket', NodeWebSocket)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  const frames: unknown[][] = []
  received = frames
  answered = ['phx_join']
  server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
  await once(server, 'listening')
  server.on('connection', (client) => {
    peer = client
    client.on('message', (data) => {
      const frame: unknown[] = JSON.parse(data.toString())
      frames.push(frame)
      if (answered.includes(frame[3])) reply(frame, 'ok')
    })
  })
  socket = new PhoenixSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`)
  expect(await socket.opened).toBe(true)
})

afterEach(() => {
  socket.close()
  server.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function send(...frame: unknown[]) {
  peer.send(JSON.stringify(frame))
}

function reply([joinRef, ref, topic]: unknown[], status: string, response: unknown = {}) {
  send(joinRef, ref, topic, 'phx_reply', { status, response })
}

const ended = () => new Promise<void>((resolve) => socket.messages$.subscribe({ complete: resolve }))

it('joins, pushes, and tells what arrives on the joined channel', async () => {
  expect(await socket.join('user:a', { version: 2 })).toEqual({ status: 'ok', response: {} })
  const arrived: unknown[] = []
  socket.messages$.subscribe((message) => arrived.push(message))

  const answers = [socket.push('user:a', 'first', {}), socket.push('user:a', 'second', {})]
  await vi.waitFor(() => expect(received).toHaveLength(3))
  expect(received).toEqual([
    ['1', '1', 'user:a', 'phx_join', { version: 2 }],
    ['1', '2', 'user:a', 'first', {}],
    ['1', '3', 'user:a', 'second', {}],
  ])
  send(null, null, 'user:b', 'stranger', {})
  send('1', null, 'user:a', 'news', { n: 1 })
  reply(received[2] ?? [], 'error', { reason: 'busy' })
  reply(received[1] ?? [], 'ok')
  expect(await Promise.all(answers)).toEqual([
    { status: 'ok', response: {} },
    { status: 'error', response: { reason: 'busy' } },
  ])
  expect(arrived).toEqual([{ topic: 'user:a', event: 'news', payload: { n: 1 } }])
})

it('gives up on a push that nobody answers in time', async () => {
  const answers = [socket.push('user:a', 'slow', {}, 45_000), socket.push('user:a', 'quick', {})]
  vi.advanceTimersByTime(10_000)
  expect(await answers[1]).toEqual({ status: 'timeout' })
  vi.advanceTimersByTime(35_000)
  expect(await answers[0]).toEqual({ status: 'timeout' })
})

it.each([
  ['the other side closes it', () => peer.close()],
  ['its channel crashes', () => send('1', '1', 'user:a', 'phx_error', {})],
  ['it cannot read a frame', () => peer.send('<!doctype html>')],
  ['a heartbeat stays unanswered', () => vi.advanceTimersByTime(40_000)],
])('ends, with everything that waits, when %s', async (_, happen) => {
  await socket.join('user:a', {})
  const answer = socket.push('user:a', 'slow', {}, 60_000)
  happen()
  await ended()
  expect(await answer).toEqual({ status: 'closed' })
  expect(await socket.push('user:a', 'late', {})).toEqual({ status: 'closed' })
})

it('lives as long as its heartbeats are answered', async () => {
  answered.push('heartbeat')
  for (const beats of [1, 2, 3]) {
    vi.advanceTimersByTime(30_000)
    // Its answer comes after that of the heartbeat.
    expect(await socket.join('user:a', {})).toMatchObject({ status: 'ok' })
    expect(
      received.filter(([, , topic, event]) => topic === 'phoenix' && event === 'heartbeat'),
    ).toHaveLength(beats)
  }
})

it('does not trust a connection that has slept', async () => {
  vi.setSystemTime(Date.now() + 39_000)
  expect(socket.isSilent).toBe(false)
  vi.setSystemTime(Date.now() + 3_600_000)
  expect(socket.isSilent).toBe(true)
  vi.advanceTimersByTime(30_000)
  await ended()
})

it('says so when it never opens', async () => {
  const { port } = server.address() as AddressInfo
  server.close()
  peer.terminate()
  expect(await new PhoenixSocket(`ws://127.0.0.1:${port}`).opened).toBe(false)
})

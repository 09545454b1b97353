import { once } from 'node:events'
import { expect } from 'vitest'
import { WebSocket } from 'ws'
import type { RunningLocalServices } from './start_local_services.ts'
import { TestClient } from './test_client.ts'

type Payload = Record<string, unknown>

/** The socket of a simulated device. It speaks the protocol of clients, but uses none of their code. */
export class TestSocket {
  /** Events that have come, as name and payload. `next` removes them. */
  readonly events: [string, Payload][] = []
  readonly socket: WebSocket
  private readonly replies = new Map<string, (reply: Payload) => void>()
  private references = 0

  constructor(
    running: RunningLocalServices,
    readonly userId: string,
    token: string,
  ) {
    const query = new URLSearchParams({ token, user_id: userId, vsn: '2.0.0' })
    this.socket = new WebSocket(`${running.origin.replace('http', 'ws')}/chat?${query}`)
    this.socket.on('message', (data) => {
      const [, reference, , event, payload] = JSON.parse(data.toString())
      if (event === 'phx_reply') this.replies.get(reference)?.(payload)
      else this.events.push([event, payload])
    })
  }

  /** Returns the reply. Never resolves if the connection breaks. */
  async push(event: string, payload: Payload, topic = `user:${this.userId}`): Promise<Payload> {
    const reference = String(++this.references)
    const reply = new Promise<Payload>((done) => this.replies.set(reference, done))
    this.socket.send(JSON.stringify(['1', reference, topic, event, payload]))
    return reply
  }

  async join(topic?: string): Promise<Payload> {
    await once(this.socket, 'open')
    return this.push('phx_join', { recoveryVersion: 2, mutationVersion: 1, receiptBatchSize: 100 }, topic)
  }

  /** Waits for the first event of this name, and removes it from `events`. */
  async next(event: string): Promise<Payload> {
    const find = () => this.events.findIndex(([name]) => name === event)
    await expect.poll(find, { interval: 5, message: event }).toBeGreaterThanOrEqual(0)
    return this.events.splice(find(), 1)[0]?.[1] ?? {}
  }

  /** Pushes a request and waits for the event that answers it. */
  async ask(event: string, payload: Payload, answer: string): Promise<Payload> {
    expect(await this.push(event, payload)).toEqual({ status: 'ok', response: {} })
    return this.next(answer)
  }

  closed = () => expect.poll(() => this.socket.readyState, { interval: 5 }).toBe(WebSocket.CLOSED)
}

/** Signs a person in on a new device, which joins the channel of its user. */
export async function signInDevice(running: RunningLocalServices, { id, mobile }: Person) {
  const client = new TestClient(running)
  await client.verify(mobile)
  return { client, socket: await connect(running, id, client) }
}

interface Person {
  id: string
  mobile: string
}

export async function connect(running: RunningLocalServices, userId: string, client: TestClient) {
  const socket = new TestSocket(running, userId, client.accessToken)
  expect(await socket.join()).toEqual({ status: 'ok', response: {} })
  return socket
}

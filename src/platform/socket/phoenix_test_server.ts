import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { WebSocket, WebSocketServer } from 'ws'

type Frame = readonly unknown[]

/** A WebSocket for tests in Node. Like the browser's, it ignores errors that nobody listens to. */
export class NodeWebSocket extends WebSocket {
  constructor(address: string | URL) {
    super(address)
    this.on('error', () => {})
  }
}

export class PhoenixTestServer {
  readonly received: Frame[] = []
  /** The events to which the server replies "ok" by itself. The test replies to all others. */
  readonly answered = new Set(['phx_join'])
  private client: WebSocket | undefined

  private constructor(private readonly server: WebSocketServer) {
    server.on('connection', (client) => {
      this.client = client
      client.on('message', (data) => {
        const frame: unknown[] = JSON.parse(data.toString())
        this.received.push(frame)
        if (this.answered.has(String(frame[3]))) this.reply(frame, 'ok')
      })
    })
  }

  static async start(): Promise<PhoenixTestServer> {
    const server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
    await once(server, 'listening')
    return new PhoenixTestServer(server)
  }

  get address(): string {
    return `ws://127.0.0.1:${(this.server.address() as AddressInfo).port}`
  }

  /** Sends a frame, or a text that is no valid frame. */
  send(data: Frame | string): void {
    this.client?.send(typeof data === 'string' ? data : JSON.stringify(data))
  }

  reply([joinRef, ref, topic]: Frame = [], status: string, response: unknown = {}): void {
    this.send([joinRef, ref, topic, 'phx_reply', { status, response }])
  }

  close(): void {
    this.client?.terminate()
    this.server.close()
  }
}

import { setTimeout as wait } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import type { Faults } from './faults.ts'
import { object } from './fields.ts'
import type { ReceivedRequests } from './received_requests.ts'
import { type Payload, readFrame, type SocketFrame, writeFrame } from './socket_frame.ts'

/** What a connection needs from the `ChatSocket` that it belongs to. */
export interface SocketHub {
  readonly faults: Faults
  readonly received: ReceivedRequests
  print(line: string): void
  /** Returns the reason to refuse a join. Undefined if it is allowed: then the connection's `deviceId` is set. */
  refuseJoin(connection: SocketConnection, frame: SocketFrame): string | undefined
  joined(connection: SocketConnection): void
  left(connection: SocketConnection): void
  /** Handles a push: calls `accept`, or returns the response of a refusal. */
  answer(
    connection: SocketConnection,
    frame: SocketFrame,
    accept: (response?: Payload) => void,
  ): Payload | undefined
}

/** In milliseconds: two intervals of the client's heartbeat. A client that is silent for longer is disconnected. */
const silenceAllowed = 60_000

/** Receives the events of a user: a connected device, or a simulated person. */
export interface Listener {
  readonly userId: string
  send(event: string, payload: Payload): void
}

/** The socket of one device, with the channel that the device has joined. */
export class SocketConnection implements Listener {
  /** The id of the device's session, set when it joins. It stays the same when the device reconnects. */
  deviceId = ''
  private channel: { topic: string; joinRef: string | null } | undefined
  private readonly silence = setTimeout(() => this.socket.close(), silenceAllowed)

  constructor(
    private readonly socket: WebSocket,
    private readonly hub: SocketHub,
    readonly userId: string,
    readonly token: string,
  ) {
    socket.on('message', (data) => this.receive(data.toString()))
    // The `close` event that follows does the cleaning up.
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      clearTimeout(this.silence)
      this.leave()
    })
  }

  /** Sends an event on the joined channel. Without a channel, nothing is sent. */
  async send(event: string, payload: Payload) {
    const order = this.hub.faults.take('EVENT', event)
    if (order?.delay) await wait(order.delay)
    const answer = order?.answer
    if (answer === 'silent' || !this.channel) return
    if (answer === 'refused' || answer === 'lost') return this.socket.terminate()
    if (answer === 'nonsense') return this.socket.send('<!doctype html>')
    const changes = typeof answer === 'object' ? object(answer.body ?? {}, 'answer') : {}
    this.socket.send(writeFrame({ ...this.channel, ref: null, event, payload: { ...payload, ...changes } }))
    if (answer === 'cut') this.socket.close()
  }

  /** Disconnects the client, which has to return with a new access token. */
  expire() {
    this.send('auth.token_expired', {})
    this.socket.close()
  }

  private async receive(data: string) {
    this.silence.refresh()
    let frame: SocketFrame
    try {
      frame = readFrame(data)
    } catch (error) {
      this.hub.print(`Socket closed on an unreadable frame: ${error}`)
      return this.socket.close()
    }
    if (frame.topic === 'phoenix' && frame.event === 'heartbeat') return this.reply(frame, 'ok')

    this.hub.received.add({ method: 'PUSH', path: frame.event, body: frame.payload })
    const order = this.hub.faults.take('PUSH', frame.event)
    if (order?.delay) await wait(order.delay)
    const answer = order?.answer
    if (answer === undefined) return this.serve(frame, (response) => this.reply(frame, 'ok', response))
    if (answer === 'silent') return
    if (answer === 'cut') {
      return this.serve(frame, (response) => {
        this.reply(frame, 'ok', response)
        // Events that would follow the reply are not sent any more.
        this.socket.close()
      })
    }
    if (answer === 'lost') return this.serve(frame, () => this.socket.terminate())
    if (answer === 'refused' || answer === 'half') return this.socket.terminate()
    if (answer === 'nonsense') return this.socket.send('<!doctype html>')
    this.reply(frame, answer.status < 300 ? 'ok' : 'error', object(answer.body ?? {}, 'answer'))
  }

  private serve(frame: SocketFrame, accept: (response?: Payload) => void) {
    if (frame.event === 'phx_join') return this.join(frame, accept)
    if (frame.topic !== this.channel?.topic) return this.reply(frame, 'error', { reason: 'unmatched topic' })
    if (frame.event === 'phx_leave') {
      accept()
      return this.leave()
    }
    const refusal = this.hub.answer(this, frame, accept)
    if (refusal) this.reply(frame, 'error', refusal)
  }

  private join(frame: SocketFrame, accept: () => void) {
    const reason = this.hub.refuseJoin(this, frame)
    if (reason !== undefined) return this.reply(frame, 'error', { reason })
    this.channel = { topic: frame.topic, joinRef: frame.joinRef }
    accept()
    this.hub.joined(this)
  }

  private leave() {
    if (!this.channel) return
    this.channel = undefined
    this.hub.left(this)
  }

  private reply(frame: SocketFrame, status: 'ok' | 'error', response: Payload = {}) {
    this.socket.send(writeFrame({ ...frame, event: 'phx_reply', payload: { status, response } }))
  }
}

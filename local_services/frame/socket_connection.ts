import { setTimeout as wait } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import type { Faults } from './faults.ts'
import { object } from './fields.ts'
import type { ReceivedRequests } from './received_requests.ts'
import { type Payload, readFrame, type SocketFrame, writeFrame } from './socket_frame.ts'

/** What a connection asks of the socket that it belongs to. */
export interface SocketHub {
  readonly faults: Faults
  readonly received: ReceivedRequests
  print(line: string): void
  /** The reason to refuse a join, if there is one; a joined connection knows its device. */
  refuseJoin(connection: SocketConnection, frame: SocketFrame): string | undefined
  joined(connection: SocketConnection): void
  left(connection: SocketConnection): void
  /** Calls `accept` or gives the response of a refusal. */
  answer(
    connection: SocketConnection,
    frame: SocketFrame,
    accept: (response?: Payload) => void,
  ): Payload | undefined
}

/** A client that stays silent longer than two heartbeats is gone. */
const silenceAllowed = 60_000

/** Who hears of a user's events. */
export interface Listener {
  readonly userId: string
  send(event: string, payload: Payload): void
}

/** One device's socket with the one channel that it joins. */
export class SocketConnection implements Listener {
  /** The sign-in that this connection belongs to; a device keeps it when it comes back. */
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
    // The close that follows an error does what there is to do.
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      clearTimeout(this.silence)
      this.leave()
    })
  }

  /** Sends an event on the joined channel; nobody hears it on a channel that was left. */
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

  /** The client has to come back with a new access token. */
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
        // What follows the reply is not sent any more.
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

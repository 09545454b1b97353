import { Subject } from 'rxjs'
import { TransportException } from '@/core/exceptions/transport_exception'
import type { IncomingEvent } from './incoming_event'
import type { SendPacket } from './send_transport'
import type { SocketConnectionState, UserSocketConnection } from './user_socket_connection'

/** An account's end of the socket: it stays the same while the connections behind it are replaced. */
export class UserSocketSession {
  private readonly states = new Subject<SocketConnectionState>()
  private readonly events = new Subject<IncomingEvent>()
  /** Changes only; a new listener reads the present state from `state`. */
  readonly connectionStateStream = this.states.asObservable()
  readonly incomingEvents = this.events.asObservable()
  private connection: UserSocketConnection | null = null
  private current: SocketConnectionState = 'disconnected'

  constructor(private readonly accountId: string) {}

  /** Without a connection it is `disconnected`. */
  get state(): SocketConnectionState {
    return this.current
  }

  /** Replaces the current connection, which is closed before anybody hears of the new one. */
  bind(connection: UserSocketConnection | null): void {
    // The old connection emits nothing after this, so its late events cannot be taken for those of the new one.
    this.connection?.dispose()
    this.connection = connection
    this.changeState(connection?.state ?? 'disconnected')
    connection?.connectionStateStream.subscribe((state) => this.changeState(state))
    connection?.incomingEvents.subscribe((event) => this.events.next(event))
  }

  /** As `SendTransport.send`. */
  async send(packet: SendPacket): Promise<void> {
    if (!this.connection) throw TransportException.notConnected(this.accountId)
    await this.connection.send(packet)
  }

  dispose(): void {
    this.bind(null)
    this.states.complete()
    this.events.complete()
  }

  private changeState(state: SocketConnectionState): void {
    if (state === this.current) return
    this.current = state
    this.states.next(state)
  }
}

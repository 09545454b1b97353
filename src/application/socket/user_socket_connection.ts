import type { Observable } from 'rxjs'
import type { IncomingEvent } from './incoming_event'
import type { SendPacket } from './send_transport'

/**
 * - `unauthorized`: the service no longer accepts the access token.
 * - `forbidden`: the service refuses this account altogether.
 */
export type SocketConnectionState =
  'disconnected' | 'connecting' | 'connected' | 'error' | 'unauthorized' | 'forbidden'

/** One physical connection of one account. Once it has ended, it is replaced by a new one and never opened again. */
export abstract class UserSocketConnection {
  abstract readonly state: SocketConnectionState
  /** Emits changes only, not the current state. */
  abstract readonly connectionStateStream: Observable<SocketConnectionState>
  abstract readonly incomingEvents: Observable<IncomingEvent>
  /** Resolves when the account's channel is joined. */
  abstract connect(token: string): Promise<void>
  /** As `SendTransport.send`. */
  abstract send(packet: SendPacket): Promise<void>
  /** Nothing has arrived for so long that the connection must be lost. After a sleep it may still look open. */
  abstract readonly isSilent: boolean
  /** Closes the connection. It emits nothing afterwards. */
  abstract dispose(): void
}

import type { Observable } from 'rxjs'
import type { IncomingEvent } from './incoming_event'
import type { SendPacket } from './send_transport'

/**
 * - `unauthorized`: the service no longer takes the access token.
 * - `forbidden`: it does not want this account at all.
 */
export type SocketConnectionState =
  'disconnected' | 'connecting' | 'connected' | 'error' | 'unauthorized' | 'forbidden'

/** One physical connection of one account. It is used once: what has ended is replaced, never opened again. */
export abstract class UserSocketConnection {
  abstract readonly state: SocketConnectionState
  /** Changes only. */
  abstract readonly connectionStateStream: Observable<SocketConnectionState>
  abstract readonly incomingEvents: Observable<IncomingEvent>
  /** Resolves when the account's channel is joined. */
  abstract connect(token: string): Promise<void>
  /** As `SendTransport.send`. */
  abstract send(packet: SendPacket): Promise<void>
  /** For longer than a living one ever is: after a sleep, a device takes its lost connections for open ones. */
  abstract readonly isSilent: boolean
  /** Afterwards it says nothing any more. */
  abstract dispose(): void
}

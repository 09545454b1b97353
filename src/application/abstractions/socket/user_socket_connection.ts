import type { Observable } from 'rxjs'
import type { JsonRecord } from '@/core/json/json_reader'
import type { IncomingEvent } from './incoming_event'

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
  /** Resolves when the service has accepted the event; throws a `SocketPushException` or `TransportException`. */
  abstract send(topic: string, event: string, payload: JsonRecord): Promise<void>
  /** Ends a connection that has been silent for so long that it must be dead, whatever the device says. */
  abstract endIfSilent(): void
  /** Afterwards it says nothing any more. */
  abstract dispose(): void
}

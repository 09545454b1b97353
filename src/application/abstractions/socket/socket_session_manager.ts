import type { Observable } from 'rxjs'
import type { JsonRecord } from '@/core/json/json_reader'
import type { IncomingEvent } from './incoming_event'
import type { SocketConnectionState, UserSocketConnection } from './user_socket_connection'

/** An account's end of the socket: it stays the same while the connections behind it come and go. */
export abstract class UserSocketSession {
  /** `disconnected` whenever there is no connection. */
  abstract readonly state: SocketConnectionState
  /** Changes only; a new listener reads the present state from `state`. */
  abstract readonly connectionStateStream: Observable<SocketConnectionState>
  abstract readonly incomingEvents: Observable<IncomingEvent>
  /** Puts a connection in the place of the present one, which ends here; null only ends it. */
  abstract bindNewConnection(connection: UserSocketConnection | null): void
  /** Resolves when the service has accepted the event; throws a `SocketPushException` or `TransportException`. */
  abstract emitEvent(topic: string, event: string, payload: JsonRecord): Promise<void>
  abstract dispose(): void
}

/** The socket sessions, one for each account; both operations are for the account in whose context they run. */
export abstract class SocketSessionManager {
  abstract getOrCreateSession(): UserSocketSession
  abstract removeSession(): void
}

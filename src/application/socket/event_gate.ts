import type { Observable } from 'rxjs'

/**
 * How far an account's live connection has come.
 * - `closed`: there is no connection, and none is being made, for example because the device is offline.
 * - `connecting`: a connection is being made, for the first time or again, or will be tried again in a moment.
 * - `syncing`: the connection is established, and its first synchronisation is running.
 * - `open`: the connection can be used for everything.
 * - `error`: the service refuses this account. After a failed synchronisation, the retry replaces it at once.
 * - `retryExhausted`: connecting has failed often, and the client retries seldom; the user can ask for another try.
 */
export type GateStateType = 'closed' | 'connecting' | 'syncing' | 'open' | 'error' | 'retryExhausted'

/** Tells whether an account's live connection is fully usable. Must be called in the account's context. */
export abstract class EventGateService {
  /** Emits each new state, even if it equals the one before. Does not replay the present state. */
  abstract readonly stateStream: Observable<GateStateType>
  abstract getState(): GateStateType
  abstract isOpen(): boolean
}

/**
 * Changes the state. The first synchronisation of a connection reports `syncing`, `open` and its own `error`.
 * Everything else is reported only by the socket's coordinator and its parts: a second report of the same lost
 * connection would overwrite `retryExhausted`, and with it the user's way to try again.
 */
export abstract class EventGateController {
  /** The state changes in a microtask, after the running code. Of several states until then, only the last counts. */
  abstract updateState(state: GateStateType): void
}

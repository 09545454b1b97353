import type { Observable } from 'rxjs'

/**
 * How far an account's live connection has come.
 * - `closed`: none is wanted, because the device is offline or the account is signing out.
 * - `connecting`: one is being made, for the first time or again.
 * - `syncing`: it stands and catches up with what the device has missed.
 * - `open`: everything may use it.
 * - `error`: the catching up failed, or the service has shut this account out.
 * - `retryExhausted`: the client has failed for long and tries seldom; the user may ask for another try.
 */
export type GateStateType = 'closed' | 'connecting' | 'syncing' | 'open' | 'error' | 'retryExhausted'

/** Tells the account in whose context it is asked whether its live connection is fully usable. */
export abstract class EventGateService {
  /** Every state from now on, also one that follows itself. */
  abstract readonly stateStream: Observable<GateStateType>
  abstract getState(): GateStateType
  abstract isOpen(): boolean
}

/**
 * The writing side. The first synchronisation of a connection reports `syncing`, `open` and `error`, the socket's
 * coordinator all the rest: a second voice for the same loss would hide `retryExhausted`, and with it the way to
 * try again.
 */
export abstract class EventGateController {
  /** Holds once the running code has returned; of several states until then, only the last one counts. */
  abstract updateState(state: GateStateType): void
}

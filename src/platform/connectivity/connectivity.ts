import type { Observable } from 'rxjs'

/** Whether the device has any connection. "Offline" is certain, but even an online device may reach no server. */
export abstract class Connectivity {
  abstract readonly isOnline: boolean
  /** Emits the new state whenever it changes. */
  abstract readonly changes$: Observable<boolean>
}

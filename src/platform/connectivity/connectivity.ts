import type { Observable } from 'rxjs'

/** Whether the device has any connection. Offline is certain; online may still reach no server. */
export abstract class Connectivity {
  abstract readonly isOnline: boolean
  /** Emits the new state whenever it changes. */
  abstract readonly changes$: Observable<boolean>
}

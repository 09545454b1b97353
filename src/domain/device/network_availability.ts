import type { Observable } from 'rxjs'

/** Whether a request may be attempted now. True if in doubt: a request without a network fails by itself. */
export abstract class NetworkAvailability {
  abstract readonly isAvailable: boolean
  abstract readonly onConnectivityChanged: Observable<boolean>
}

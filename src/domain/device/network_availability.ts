import type { Observable } from 'rxjs'

/** Whether a request may be attempted now. In doubt it may: the request then fails by itself. */
export abstract class NetworkAvailability {
  abstract readonly isAvailable: boolean
  abstract readonly onConnectivityChanged: Observable<boolean>
}

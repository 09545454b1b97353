import type { Observable } from 'rxjs'

/** `undecided`: the user can still be asked. `unsupported`: this browser shows no notifications at all. */
export type NotificationPermissionState = 'allowed' | 'refused' | 'undecided' | 'unsupported'

/** Whether the phone may show notifications of the application. */
export abstract class NotificationPermission {
  abstract readonly state: NotificationPermissionState
  /** Emits the new state whenever it changes, also when the user changes it in the settings of the browser. */
  abstract readonly changes$: Observable<NotificationPermissionState>
  /** Whether the user would be asked now: they have not decided yet, and browsers allow it only right after a tap. */
  abstract readonly canAsk: boolean
  /** Asks the user, if that is possible. */
  abstract request(): Promise<void>
}

import type { Observable } from 'rxjs'

/** `undecided`: the user can still be asked. `unsupported`: this browser shows no notifications at all. */
export type NotificationPermissionState = 'allowed' | 'refused' | 'undecided' | 'unsupported'

/** Whether the phone may show notifications of the application. */
export abstract class NotificationPermission {
  abstract readonly state: NotificationPermissionState
  /** The new state, whenever it changes: users also do it in the settings of their browser. */
  abstract readonly changes$: Observable<NotificationPermissionState>
  /** Asks the user if they have not decided yet. Browsers allow the question only right after a tap. */
  abstract request(): Promise<void>
}

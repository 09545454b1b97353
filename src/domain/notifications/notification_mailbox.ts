import type { Observable } from 'rxjs'

/** Tells the application that a notification has arrived or was opened, perhaps while no page was open. */
export interface NotificationLetter {
  /** `opened`: the user has tapped the notification. */
  readonly kind: 'arrived' | 'opened'
  /** The notification's data, which has to be parsed again. */
  readonly payload: unknown
}

/** Connects the application's pages with its service worker, which receives notifications even if no page is open. */
export abstract class NotificationMailbox {
  /** Emits when there are new letters. */
  abstract readonly delivered$: Observable<unknown>
  /** Returns the new letters and removes them. */
  abstract take(): Promise<NotificationLetter[]>
  /** Stores the names of people, by user id, for the service worker to show in notifications. */
  abstract keepNames(names: ReadonlyMap<string, string>): Promise<void>
}

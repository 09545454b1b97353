import type { Observable } from 'rxjs'

/** What has happened while perhaps no page was there. */
export interface NotificationLetter {
  /** `opened`: the user has tapped the notification. */
  readonly kind: 'arrived' | 'opened'
  /** The notification's map, still to be checked. */
  readonly payload: unknown
}

/** Between the application's pages and its service worker, which hears of notifications also while no page is there. */
export abstract class NotificationMailbox {
  /** There are letters since just now. */
  abstract readonly delivered$: Observable<unknown>
  /** Each letter is there once. */
  abstract take(): Promise<NotificationLetter[]>
  /** The names under which notifications speak of people, by user id. */
  abstract keepNames(names: ReadonlyMap<string, string>): Promise<void>
}

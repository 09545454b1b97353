import { filter, fromEvent, type Observable, tap } from 'rxjs'
import { type NotificationLetter, NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'

/**
 * Tells pages that there are new letters, which are notifications that the service worker has left for them. The page
 * that reads them answers through the message's port, if any.
 */
export const lettersAreThere = 'notification letters'

/**
 * How many shown events are remembered for each account. An event can come twice, over the live connection and as a
 * push message, but far fewer others arrive in between.
 */
const mostTold = 500

/** The storage that pages and the service worker share: letters, names of people, and which events were shown. */
export class NotificationShelf {
  private readonly database = new KeyValueDatabase<'letters' | 'names'>('notifications', ['letters', 'names'])
  /** A database of its own, because a database that exists already would not get a new store. */
  private readonly told = new KeyValueDatabase<'events'>('notification_claims', ['events'])

  /** Whether the phone has shown a notification of the event, even if that was closed since. */
  hasTold({ accountId, eventId }: PushNotification): Promise<boolean> {
    return this.told.transaction('readonly', (store) => {
      const events: IDBRequest<string[] | undefined> = store('events').get(accountId)
      return () => events.result?.includes(eventId) === true
    })
  }

  noteTold({ accountId, eventId }: PushNotification): Promise<void> {
    return this.told.transaction('readwrite', (store) => {
      const events: IDBRequest<string[] | undefined> = store('events').get(accountId)
      events.onsuccess = () => {
        store('events').put([...(events.result ?? []), eventId].slice(-mostTold), accountId)
      }
      return () => {}
    })
  }

  forgetAccount(accountId: string): Promise<void> {
    return this.told.transaction('readwrite', (store) => {
      store('events').delete(accountId)
      return () => {}
    })
  }

  /** Keeps only the last tapped notification, and the newest of each type for an account: pages need no others. */
  async leave(kind: NotificationLetter['kind'], { data, eventType, accountId }: PushNotification) {
    const letter: NotificationLetter = { kind, payload: data }
    const key = kind === 'opened' ? kind : `${kind}/${eventType}/${accountId}`
    await this.database.transaction('readwrite', (store) => {
      store('letters').put(letter, key)
      return () => {}
    })
  }

  take(): Promise<NotificationLetter[]> {
    return this.database.transaction('readwrite', (store) => {
      const letters: IDBRequest<NotificationLetter[]> = store('letters').getAll()
      store('letters').clear()
      return () => letters.result
    })
  }

  async keepNames(names: ReadonlyMap<string, string>): Promise<void> {
    await this.database.transaction('readwrite', (store) => {
      store('names').clear()
      for (const [userId, name] of names) store('names').put(name, userId)
      return () => {}
    })
  }

  nameOf(userId: string): Promise<string | undefined> {
    return this.database.transaction('readonly', (store) => {
      const name: IDBRequest<string | undefined> = store('names').get(userId)
      return () => name.result
    })
  }
}

export class StoredMailbox extends NotificationMailbox {
  readonly delivered$: Observable<unknown>

  constructor(
    private readonly shelf: NotificationShelf,
    serviceWorker: ServiceWorkerContainer,
  ) {
    super()
    this.delivered$ = fromEvent<MessageEvent>(serviceWorker, 'message').pipe(
      filter(({ data }) => data === lettersAreThere),
      tap(({ ports }) => ports[0]?.postMessage(null)),
    )
  }

  take(): Promise<NotificationLetter[]> {
    return this.shelf.take()
  }

  keepNames(names: ReadonlyMap<string, string>): Promise<void> {
    return this.shelf.keepNames(names)
  }
}

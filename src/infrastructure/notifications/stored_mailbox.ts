import { filter, fromEvent, type Observable } from 'rxjs'
import { type NotificationLetter, NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'

/** The service worker's word that there are letters. */
export const lettersAreThere = 'notification letters'

/** Of one account: far more than come before an event has come in both ways. */
const mostClaims = 500

/** The shelf that pages and service worker share. */
export class NotificationShelf {
  private readonly database = new KeyValueDatabase<'letters' | 'names'>('notifications', ['letters', 'names'])
  /** Apart from the others: a database that is there already gets no further store. */
  private readonly claims = new KeyValueDatabase<'events'>('notification_claims', ['events'])

  /** False when the phone's list has told of the event before, also if that notification has gone since. */
  async claim({ accountId, eventId }: PushNotification): Promise<boolean> {
    let isFirst = true
    const claim = this.claims.transaction('readwrite', (store) => {
      const events: IDBRequest<string[] | undefined> = store('events').get(accountId)
      events.onsuccess = () => {
        const claimed = events.result ?? []
        isFirst = !claimed.includes(eventId)
        if (isFirst) store('events').put([...claimed, eventId].slice(-mostClaims), accountId)
      }
      return () => {}
    })
    // On a full phone one may ring twice, but none is lost.
    await claim.catch(() => {})
    return isFirst
  }

  forgetAccount(accountId: string): Promise<void> {
    return this.claims.transaction('readwrite', (store) => {
      store('events').delete(accountId)
      return () => {}
    })
  }

  /** Of all that were tapped only the last one is wanted; of the others the newest of its kind tells enough. */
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
    )
  }

  take(): Promise<NotificationLetter[]> {
    return this.shelf.take()
  }

  keepNames(names: ReadonlyMap<string, string>): Promise<void> {
    return this.shelf.keepNames(names)
  }
}

// Uses the library that registers browsers for push messages. Loaded only once the user has allowed notifications.
import { type FirebaseOptions, initializeApp } from '@firebase/app'
import { getMessaging, onRegistered, register } from '@firebase/messaging'

/** The library's own database. While it exists, the library takes a registration as valid for a week. */
const recordName = 'firebase-messaging-database'

export class PushClient {
  private readonly messaging

  constructor(
    project: FirebaseOptions,
    private readonly publicKey: string,
  ) {
    this.messaging = getMessaging(initializeApp(project))
  }

  async register(worker: ServiceWorkerRegistration): Promise<string> {
    // The browser ends its subscription when the user withdraws the permission, which the library would not notice.
    if (!(await worker.pushManager.getSubscription())) await forget(recordName)
    return new Promise((registered, refuse) => {
      onRegistered(this.messaging, registered)
      const options = { vapidKey: this.publicKey, serviceWorkerRegistration: worker }
      register(this.messaging, options).catch(refuse)
    })
  }
}

function forget(database: string): Promise<void> {
  return new Promise((done, refuse) => {
    const deletion = indexedDB.deleteDatabase(database)
    deletion.onsuccess = () => done()
    deletion.onerror = () => refuse(deletion.error)
  })
}

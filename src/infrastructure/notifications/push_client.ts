// The library that registers browsers for push messages. It comes when somebody has allowed notifications.
import { type FirebaseOptions, initializeApp } from '@firebase/app'
import { getMessaging, onRegistered, register } from '@firebase/messaging'

/** The library's own record. As long as it is there, a registration counts as good for a week, whatever happens. */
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
    // The browser ends its subscription when the permission is withdrawn. The library would not notice.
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

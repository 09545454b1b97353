import { BehaviorSubject, type Observable } from 'rxjs'
import { takeOver } from './application_files'

/** Lets the application start without a network, and brings in its new versions. */
export class ApplicationUpdate {
  private readonly ready = new BehaviorSubject(false)
  private registration: ServiceWorkerRegistration | undefined
  /** Settles when `registration` is known. While a new version is being stored, the browser delays that. */
  private registering: Promise<void> | undefined

  /** Whether a newer version is stored on the phone. It runs after the next start, or after `apply`. */
  readonly isReady$: Observable<boolean> = this.ready

  /** Registers the service worker after the first screen, which needs the network and the processor for itself. */
  async start(firstScreen: Promise<void>): Promise<void> {
    const { serviceWorker } = navigator
    let isControlled = serviceWorker.controller !== null
    serviceWorker.addEventListener('controllerchange', () => {
      // A new version has taken over, so the files of the version that this page runs are gone.
      if (isControlled) location.reload()
      isControlled = true
    })
    try {
      await firstScreen
    } finally {
      // An application that fails to start needs its next version most of all.
      this.registering = this.register(serviceWorker)
      await this.registering
    }
  }

  /** Starts the application anew in the version that is ready, in all its windows. */
  apply(): void {
    this.registration?.waiting?.postMessage(takeOver)
  }

  /**
   * Makes the browser look for a newer version now and, if there is one, waits until its files are stored. Returns
   * whether a newer version is ready.
   */
  async find(): Promise<boolean> {
    await this.registering?.catch(() => {})
    const registration = await this.registration?.update().catch(() => undefined)
    const found = registration?.installing
    // `installing` can still hold a version that is stored already. No event would follow then, so its state decides.
    if (found?.state === 'installing') {
      await new Promise<void>((settled) => {
        found.addEventListener('statechange', () => settled(), { once: true })
      })
    }
    // Checks now, because the event for the new version may not have arrived yet.
    this.look(found)
    return this.ready.value
  }

  private look(found?: ServiceWorker | null): void {
    const isStored = found?.state === 'installed' || Boolean(this.registration?.waiting)
    this.ready.next(isStored && navigator.serviceWorker.controller !== null)
  }

  private async register(serviceWorker: ServiceWorkerContainer): Promise<void> {
    const registration = await serviceWorker.register('/service_worker.js').catch((error) => {
      if (navigator.onLine) throw error
    })
    // The device is offline. The next start tries again.
    if (!registration) return
    this.registration = registration
    const follow = () => {
      const found = registration.installing
      found?.addEventListener('statechange', () => this.look(found))
    }
    registration.addEventListener('updatefound', follow)
    // The browser also looks for a new version at each start, and may have found one before this listener was added.
    follow()
    this.look()
  }
}

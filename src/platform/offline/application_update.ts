import { BehaviorSubject, type Observable } from 'rxjs'
import { takeOver } from './application_files'

/** Lets the application start without a network, and brings in its new versions. */
export class ApplicationUpdate {
  private readonly ready = new BehaviorSubject(false)
  private registration: ServiceWorkerRegistration | undefined

  /** Whether a newer version is stored on the phone. It runs after the next start, or after `apply`. */
  readonly isReady$: Observable<boolean> = this.ready

  /** The first screen needs the network and the processor for itself, so storing begins when it is there. */
  async start(firstScreen: Promise<void>): Promise<void> {
    const { serviceWorker } = navigator
    let isControlled = serviceWorker.controller !== null
    serviceWorker.addEventListener('controllerchange', () => {
      // The files of the version that this page began with are gone.
      if (isControlled) location.reload()
      isControlled = true
    })
    try {
      await firstScreen
    } finally {
      // An application that fails to start needs its next version most of all.
      await this.register(serviceWorker)
    }
  }

  /** Starts the application anew in the version that is ready, in all its windows. */
  apply(): void {
    this.registration?.waiting?.postMessage(takeOver)
  }

  /** Has the browser look for a newer version now. Answers whether one is ready, once all its files are here. */
  async find(): Promise<boolean> {
    const registration = await this.registration?.update().catch(() => undefined)
    const found = registration?.installing
    // Its registration can still call it so when it is stored already, and nothing would come any more.
    if (found?.state === 'installing') {
      await new Promise<void>((settled) => {
        found.addEventListener('statechange', () => settled(), { once: true })
      })
    }
    // The event that tells of it can still be on its way.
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
    // The next start tries again.
    if (!registration) return
    this.registration = registration
    const follow = () => {
      const found = registration.installing
      found?.addEventListener('statechange', () => this.look(found))
    }
    registration.addEventListener('updatefound', follow)
    // The browser looks for one with each start, too, and may have told of it before anybody listened.
    follow()
    this.look()
  }
}

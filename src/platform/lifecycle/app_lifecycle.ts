import type { Observable } from 'rxjs'

/** Whether the application is visible. The moment when it gets hidden is the last safe one to store something. */
export abstract class AppLifecycle {
  abstract readonly isVisible: boolean
  /** Emits when the application is visible again, also after it comes back from the browser's back/forward cache. */
  abstract readonly resumed$: Observable<void>
  abstract readonly hidden$: Observable<void>
}

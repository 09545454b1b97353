import type { Observable } from 'rxjs'

/** Whether the application is visible. To store something, do so when it gets hidden: there may be no later moment. */
export abstract class AppLifecycle {
  abstract readonly isVisible: boolean
  /** Emits when the application is visible again, also after it comes back from the browser's back/forward cache. */
  abstract readonly resumed$: Observable<void>
  abstract readonly hidden$: Observable<void>
}

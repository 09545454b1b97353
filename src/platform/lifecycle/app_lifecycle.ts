import type { Observable } from 'rxjs'

/** Whether the application can be seen. Hidden is the last safe moment to store something. */
export abstract class AppLifecycle {
  abstract readonly isVisible: boolean
  /** Back in sight after it was hidden, also from the browser's page cache. */
  abstract readonly resumed$: Observable<void>
  abstract readonly hidden$: Observable<void>
}

import { useCallback, useSyncExternalStore } from 'react'
import type { Observable } from 'rxjs'

/**
 * Returns the current value of `read`, and renders the view again when an event of `changes` has changed it. `read` has
 * to be fast, and must not create a new object each time.
 */
export function useLatest<T>(changes: Observable<unknown>, read: () => T): T {
  const subscribe = useCallback(
    (changed: () => void) => {
      const subscription = changes.subscribe(changed)
      return () => subscription.unsubscribe()
    },
    [changes],
  )
  return useSyncExternalStore(subscribe, read, read)
}

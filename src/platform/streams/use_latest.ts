import { useCallback, useSyncExternalStore } from 'react'
import type { Observable } from 'rxjs'

/** The present value of something that announces its changes on a stream; `read` must answer without work. */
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

import { useEffect, useRef } from 'react'
import { filter } from 'rxjs'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useService } from '@/platform/service_locator/use_service'

/** What could not be loaded is tried again by itself once the network is back. */
export function useRetryOnline(retry: () => unknown): void {
  const connectivity = useService(Connectivity)
  const latest = useRef(retry)
  latest.current = retry
  useEffect(() => {
    const online$ = connectivity.changes$.pipe(filter((isOnline) => isOnline))
    const subscription = online$.subscribe(() => void latest.current())
    return () => subscription.unsubscribe()
  }, [connectivity])
}

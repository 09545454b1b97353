import { useEffect, useRef, useState } from 'react'
import { filter } from 'rxjs'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

/** In milliseconds. Pages that load anew when the network is back have begun by then, and show no failure any more. */
const pause = 500

/**
 * What could not be loaded is tried again by itself once the network is back and its user looks at the page. Only for
 * loading: what changes something, or moves what one reads, waits for a tap.
 */
export function useRetryOnline(retry: () => unknown): void {
  const connectivity = useService(Connectivity)
  const isInFront = useIsInFront()
  const [hasReturned, setReturned] = useState(false)
  const latest = useRef(retry)
  latest.current = retry
  useEffect(() => {
    const online$ = connectivity.changes$.pipe(filter((isOnline) => isOnline))
    const subscription = online$.subscribe(() => setReturned(true))
    return () => subscription.unsubscribe()
  }, [connectivity])
  useEffect(() => {
    if (!hasReturned || !isInFront) return
    const timer = setTimeout(() => {
      setReturned(false)
      latest.current()
    }, pause)
    return () => clearTimeout(timer)
  }, [hasReturned, isInFront])
}

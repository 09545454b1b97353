import { useEffect, useRef, useState } from 'react'
import { filter } from 'rxjs'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

/**
 * In milliseconds: the delay of the retry. In this time, pages that reload by themselves begin to do so. They then hide
 * the failure, which cancels the retry.
 */
const pause = 500

/**
 * Tries again to load something once the network is back and the user can see the page. Only for loading: an action
 * that changes data, or moves what the user is reading, has to wait for a tap.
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

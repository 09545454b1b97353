import { useEffect } from 'react'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

/**
 * Loads when the page opens, and anew when its user comes back to it, or the network to the phone: things may have
 * changed meanwhile.
 */
export function useLoadInFront(load: () => Promise<void>): void {
  const isInFront = useIsInFront()
  const connectivity = useService(Connectivity)
  useEffect(() => {
    if (!isInFront) return
    void load()
    const subscription = connectivity.changes$.subscribe((isOnline) => {
      if (isOnline) void load()
    })
    return () => subscription.unsubscribe()
  }, [isInFront, load, connectivity])
}

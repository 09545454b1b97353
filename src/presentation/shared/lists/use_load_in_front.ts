import { useEffect } from 'react'
import { filter, merge } from 'rxjs'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

/**
 * Loads when the page opens. Loads again when the user comes back to it, when the network is back, and when a
 * notification tells of news, because the data of the page may have changed.
 */
export function useLoadInFront(load: () => Promise<void>): void {
  const isInFront = useIsInFront()
  const connectivity = useService(Connectivity)
  const arrivals = useService(NotificationArrivals)
  useEffect(() => {
    if (!isInFront) return
    void load()
    const online$ = connectivity.changes$.pipe(filter((isOnline) => isOnline))
    // Chat messages and announcements to everybody do not change the data of such pages.
    const news$ = arrivals.heard$.pipe(
      filter(({ notification: { categoryType } }) => !['chat', 'broadcast'].includes(categoryType)),
    )
    const subscription = merge(online$, news$).subscribe(() => void load())
    return () => subscription.unsubscribe()
  }, [isInFront, load, connectivity, arrivals])
}

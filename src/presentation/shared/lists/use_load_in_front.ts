import { useEffect } from 'react'
import { filter, merge } from 'rxjs'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

/**
 * Loads when the page opens, and anew when its user comes back to it, the network to the phone, or a notification tells
 * that something has happened: what the page shows may have changed.
 */
export function useLoadInFront(load: () => Promise<void>): void {
  const isInFront = useIsInFront()
  const connectivity = useService(Connectivity)
  const arrivals = useService(NotificationArrivals)
  useEffect(() => {
    if (!isInFront) return
    void load()
    const online$ = connectivity.changes$.pipe(filter((isOnline) => isOnline))
    // Messages of people and announcements to everybody change nothing that is loaded.
    const news$ = arrivals.heard$.pipe(
      filter(({ notification: { categoryType } }) => !['chat', 'broadcast'].includes(categoryType)),
    )
    const subscription = merge(online$, news$).subscribe(() => void load())
    return () => subscription.unsubscribe()
  }, [isInFront, load, connectivity, arrivals])
}

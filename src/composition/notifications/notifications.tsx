import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { NotificationsRouteBuilder } from '@/presentation/features/notifications/routing/notifications_route_builder'

/** What reaches people while they are elsewhere. */
export const notifications: Subsystem = {
  register(services) {
    services.set(NotificationsRouteBuilder, {
      buildInbox: () => <ComingSoonPage />,
    })
  },
}

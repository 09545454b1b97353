import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NotificationInbox } from '@/domain/notifications/notification_inbox'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { InboxRemoteDataSource } from '@/infrastructure/notifications/inbox_remote_data_source'
import { NotificationInboxImpl } from '@/infrastructure/notifications/notification_inbox_impl'
import { NotificationsRouteBuilder } from '@/presentation/features/notifications/routing/notifications_route_builder'

/** What reaches people while they are elsewhere. */
export const notifications: Subsystem = {
  register(services) {
    services.add(
      NotificationInbox,
      (get) =>
        new NotificationInboxImpl(
          get(AppDatabase),
          new InboxRemoteDataSource(get(AppHttpClient)),
          get(AuthStateManager),
          get(Guard),
        ),
    )
    services.set(NotificationsRouteBuilder, {
      buildInbox: () => <ComingSoonPage />,
    })
  },
}

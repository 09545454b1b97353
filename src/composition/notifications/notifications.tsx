import NotificationsOutlined from '@mui/icons-material/NotificationsOutlined'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Subsystem } from '@/composition/subsystem'
import { forAccount } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { NotificationInbox } from '@/domain/notifications/notification_inbox'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { InboxRemoteDataSource } from '@/infrastructure/notifications/inbox_remote_data_source'
import { NotificationInboxImpl } from '@/infrastructure/notifications/notification_inbox_impl'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { NotificationsRouteBuilder } from '@/presentation/features/notifications/routing/notifications_route_builder'

/** The inbox for system messages, with its entry in the drawer. */
export const notifications: Subsystem = {
  register(services) {
    services.add(
      NotificationInbox,
      (get) =>
        new NotificationInboxImpl(
          get(AppDatabase),
          new InboxRemoteDataSource(get(AppHttpClient)),
          get(AuthStateManager),
          get(SystemNotifications),
          get(Guard),
        ),
    )
    const pages = services.onFirstUse(() => import('./inbox_pages'))
    services.add(NotificationsRouteBuilder, (get) => pages.routes(get, 'buildInbox'))
  },

  start(get) {
    get(DrawerEntries).add({
      place: 'notifications',
      title: 'notifications.title',
      icon: NotificationsOutlined,
      watchWaiting: (accountId) => {
        const inbox = forAccount(accountId, get(NotificationInbox))
        // Fetches messages that were sent, or read on another phone, while this phone was offline.
        void inbox.fetch('system')
        return inbox.watchUnread()
      },
      build: ({ accountId }) => get(NotificationsRouteBuilder).buildInbox(accountId),
    })
  },
}

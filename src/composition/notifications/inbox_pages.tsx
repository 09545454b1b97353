import { forAccount } from '@/core/context/account_context'
import { type InboxEntry, NotificationInbox } from '@/domain/notifications/notification_inbox'
import { PushNotification } from '@/domain/notifications/push_notification'
import { deviceClock } from '@/platform/calendar/device_time'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { NotificationInboxCubit } from '@/presentation/features/notifications/notification_inbox_cubit'
import { NotificationInboxPage } from '@/presentation/features/notifications/notification_inbox_page'
import { NotificationOpener } from '@/presentation/features/notifications/notification_opener'

export function buildInbox(get: Lookup, accountId: string) {
  const inbox = forAccount(accountId, get(NotificationInbox))
  const toNotification = ({ kind, message }: InboxEntry) => {
    if (kind === 'announcement') return null
    const found = PushNotification.fromSystemMessage(message, accountId, deviceClock.now())
    // Null if the notification would only open the inbox, which is this page.
    return found?.navigation === 'systemMessages' ? null : found
  }
  return (
    <NotificationInboxPage
      createCubit={(kind) => new NotificationInboxCubit(inbox, kind)}
      toNotification={toNotification}
      onOpen={(notification) => void get(NotificationOpener).open(notification)}
    />
  )
}

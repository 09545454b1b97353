import { distinct, type Observable, Subject } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import type { NotificationReceipts } from '@/domain/notifications/notification_receipts'
import type { PushNotification } from '@/domain/notifications/push_notification'
import type { SystemNotifications } from '@/domain/notifications/system_notifications'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'

export interface ArrivalServices {
  accounts: Pick<AuthStateManager, 'captureSession' | 'currentUserId'>
  workspaces: Pick<AccountWorkspaces, 'notified'>
  preferences: Pick<UserPreferencesRepository, 'notificationsEnabled'>
  receipts: NotificationReceipts
  lifecycle: Pick<AppLifecycle, 'isVisible'>
  system: Pick<SystemNotifications, 'show'>
}

export interface NotificationArrival {
  readonly accountId: string
  readonly notification: PushNotification
}

/** Receives notifications from the live connection and push messages, also those that came before the start. */
export class NotificationArrivals {
  private readonly heard = new Subject<NotificationArrival>()
  /** Emits each notification for a signed-in account once, shown or not: it can mean that loaded data is outdated. */
  readonly heard$: Observable<NotificationArrival> = this.heard.pipe(
    distinct(({ accountId, notification }) => `${accountId}/${notification.eventId}`),
  )
  private readonly arrivals = new Subject<NotificationArrival>()
  /** Emits the notifications to show in the application, each event once. */
  readonly inSight$: Observable<NotificationArrival> = this.arrivals.asObservable()

  constructor(private readonly services: ArrivalServices) {}

  /** Handles a notification from the live connection. If the application is in the background, the phone shows it. */
  async tell(notification: PushNotification): Promise<void> {
    const accountId = this.hear(notification)
    if (!accountId || !(await this.claim(accountId, notification))) return
    if (this.services.lifecycle.isVisible) this.arrivals.next({ accountId, notification })
    else await this.services.system.show(notification)
  }

  /** Handles a push message. If the application is in the background, the service worker shows it. */
  async push(notification: PushNotification): Promise<void> {
    const { lifecycle, receipts } = this.services
    const accountId = this.hear(notification)
    if (!accountId || !lifecycle.isVisible) return
    // If the message is here already, the push message was delayed and is no news any more.
    const isChat = notification.categoryType === 'chat'
    if (isChat && (await receipts.hasMessage(accountId, notification.eventId))) return
    if (await this.claim(accountId, notification)) this.arrivals.next({ accountId, notification })
  }

  /** Emits the notification, and updates the workspaces if needed. Returns its account; null if that is signed out. */
  hear(notification: PushNotification): string | null {
    const { accountId: recipient, eventType, eventId } = notification
    const { accounts, workspaces } = this.services
    const accountId = recipient || accounts.currentUserId
    if (!accountId || !accounts.captureSession(accountId)) return null
    void workspaces.notified(accountId, { eventType, eventId })
    this.heard.next({ accountId, notification })
    return accountId
  }

  private async claim(accountId: string, { eventId }: PushNotification): Promise<boolean> {
    const { accounts, preferences, receipts } = this.services
    const isWanted = accounts.captureSession(accountId)
    if (!isWanted || !preferences.notificationsEnabled) return false
    const isFirst = await receipts.claimDisplay(accountId, eventId)
    return isFirst && isWanted() && preferences.notificationsEnabled
  }
}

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

/** Notifications that come while the application runs, in whichever way. */
export class NotificationArrivals {
  private readonly heard = new Subject<NotificationArrival>()
  /** All of them, whether or not somebody reads them: what they tell may have made old what is known here. */
  readonly heard$: Observable<NotificationArrival> = this.heard.pipe(
    distinct(({ accountId, notification }) => `${accountId}/${notification.eventId}`),
  )
  private readonly arrivals = new Subject<NotificationArrival>()
  /** Those to be shown in the application: each event once. */
  readonly inSight$: Observable<NotificationArrival> = this.arrivals.asObservable()

  constructor(private readonly services: ArrivalServices) {}

  /** Over the live connection. In the background the phone shows it. */
  async tell(notification: PushNotification): Promise<void> {
    const accountId = this.hear(notification)
    if (!accountId || !(await this.claim(accountId, notification))) return
    if (this.services.lifecycle.isVisible) this.arrivals.next({ accountId, notification })
    else await this.services.system.show(notification)
  }

  /** As a push message. The service worker shows what comes in the background. */
  async push(notification: PushNotification): Promise<void> {
    const { lifecycle, receipts } = this.services
    const accountId = this.hear(notification)
    if (!accountId || !lifecycle.isVisible) return
    // It had waited for the phone, and so had its message, which is no news any more.
    const isChat = notification.categoryType === 'chat'
    if (isChat && (await receipts.hasMessage(accountId, notification.eventId))) return
    if (await this.claim(accountId, notification)) this.arrivals.next({ accountId, notification })
  }

  /** What it tells may concern what is known of workspaces, whether or not somebody reads it. Answers whose it is. */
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

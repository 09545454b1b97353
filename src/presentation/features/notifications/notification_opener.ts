import type { PushNotification } from '@/domain/notifications/push_notification'

/** The only road from a notification to its page: tapped in the phone's list, on the banner, or in the inbox. */
export abstract class NotificationOpener {
  /** Completes when its page is open, or another opening has overtaken it. What goes wrong is told to the user. */
  abstract open(notification: PushNotification): Promise<void>
}

import type { PushNotification } from './push_notification'

/** The notifications that the phone shows outside the application. */
export abstract class SystemNotifications {
  /**
   * Shows the notification in place of an earlier one of the same conversation or event. Does nothing if the event was
   * shown before, or if notifications are not possible, for example without the user's permission.
   */
  abstract show(notification: PushNotification): Promise<void>
  /** Closes the notifications of a conversation that the user has opened. */
  abstract closeConversation(accountId: string, conversationKey: string): Promise<void>
  /** Closes the notification of an event that was read, on this device or another one. */
  abstract closeEvent(accountId: string, eventId: string): Promise<void>
  /** Closes all notifications of an account that was signed out. */
  abstract closeAccount(accountId: string): Promise<void>
}

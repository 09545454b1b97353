import type { PushNotification } from './push_notification'

/** What the phone shows outside of the application, in its list of notifications. */
export abstract class SystemNotifications {
  /** One for each conversation or event: a newer one takes its place. Without permission nothing appears. */
  abstract show(notification: PushNotification): Promise<void>
  /** The user has the conversation in front, on this phone. */
  abstract closeConversation(accountId: string, conversationKey: string): Promise<void>
  /** The account has read it elsewhere. */
  abstract closeEvent(accountId: string, eventId: string): Promise<void>
  /** The account leaves this device. */
  abstract closeAccount(accountId: string): Promise<void>
}

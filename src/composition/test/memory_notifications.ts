/*
 * Plays both sides of the notifications in memory: the list that the phone displays, and a mailbox
 * that is emptied by reading it. A test puts a letter in with `leave`, which also signals
 * `delivered$`, and the application collects it with `take`. The three public closing methods
 * differ only in the condition that they hand to `close`.
 */
import { Subject } from 'rxjs'
import type { NotificationLetter, NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import type { PushNotification } from '@/domain/notifications/push_notification'
import type { SystemNotifications } from '@/domain/notifications/system_notifications'

/** Keeps in memory which notifications the phone shows, and what the service worker has left for the pages. */
export class MemoryNotifications implements SystemNotifications, NotificationMailbox {
  readonly delivered$ = new Subject<void>()
  /**
   * Closing replaces this array instead of changing it, so read the property again rather than
   * keeping a reference.
   */
  shown: PushNotification[] = []
  private letters: NotificationLetter[] = []

  leave(letter: NotificationLetter): void {
    // Stored before the signal, because a `Subject` calls its subscribers synchronously and one of
    // them may take the letters at once.
    this.letters.push(letter)
    this.delivered$.next()
  }

  async take(): Promise<NotificationLetter[]> {
    // Empties the array and returns what was in it, so no letter is handed out twice. Without
    // letters the result is an empty array.
    return this.letters.splice(0)
  }

  async keepNames(): Promise<void> {}

  async show(notification: PushNotification): Promise<void> {
    this.shown.push(notification)
  }

  closeConversation(accountId: string, conversationKey: string): Promise<void> {
    return this.close((shown) => shown.accountId === accountId && shown.targetId === conversationKey)
  }

  closeEvent(accountId: string, eventId: string): Promise<void> {
    return this.close((shown) => shown.accountId === accountId && shown.eventId === eventId)
  }

  closeAccount(accountId: string): Promise<void> {
    return this.close((shown) => shown.accountId === accountId)
  }

  private async close(isMeant: (shown: PushNotification) => boolean): Promise<void> {
    this.shown = this.shown.filter((shown) => !isMeant(shown))
  }
}

import { directionIn } from '@/core/theme/text_direction'
import type { NotificationTexts } from '@/domain/notifications/notification_content'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import type { NotificationShelf } from './stored_mailbox'

type Registration = Pick<ServiceWorkerRegistration, 'showNotification' | 'getNotifications'>

/** Notifications with the same tag replace each other: one for each conversation or event. */
const tagOf = ({ accountId, categoryType, targetId, eventId }: PushNotification): string =>
  `${accountId}/${categoryType === 'chat' ? targetId : eventId}`

/** Shows notifications with the browser's API, both in pages and in the service worker. */
export class BrowserNotifications extends SystemNotifications {
  constructor(
    /** Returns undefined until the service worker is registered. */
    private readonly registration: () => Promise<Registration | undefined>,
    private readonly shelf: NotificationShelf,
    private readonly texts: () => NotificationTexts | Promise<NotificationTexts>,
  ) {
    super()
  }

  async show(notification: PushNotification): Promise<void> {
    const registration = await this.registration()
    if (!registration) return
    const texts = await this.texts()
    const { title, body, language = texts.language } = notification.content.resolve(texts)
    const sender = notification.categoryType === 'chat' ? notification.userSenderId : null
    const name = sender && (await this.shelf.nameOf(sender))
    const options: NotificationOptions & { renotify: boolean } = {
      body,
      tag: tagOf(notification),
      // Makes a sound even if the notification replaces another one.
      renotify: true,
      data: notification.data,
      icon: '/icons/icon-192.png',
      badge: '/icons/badge-96.png',
      lang: language,
      dir: directionIn(language),
    }
    const ring = async () => {
      if (await this.shelf.hasTold(notification).catch(() => false)) return
      await registration.showNotification(name || title, options)
      // If this fails, for example on a full disk, the event may be shown twice, but is not lost.
      await this.shelf.noteTold(notification)
    }
    // Page and service worker may both receive the event, so they take turns. If one ends before it has shown the
    // notification, the other does. Errors are ignored, because the user may not have allowed notifications.
    await navigator.locks.request(`notification/${notification.eventId}`, ring).catch(() => {})
  }

  closeConversation(accountId: string, conversationKey: string): Promise<void> {
    return this.close({ recipientUserId: accountId, category: 'Chat', targetId: conversationKey })
  }

  closeEvent(accountId: string, eventId: string): Promise<void> {
    return this.close({ recipientUserId: accountId, eventId })
  }

  async closeAccount(accountId: string): Promise<void> {
    await this.close({ recipientUserId: accountId })
    await this.shelf.forgetAccount(accountId)
  }

  /** Closes the notifications whose data contain all these values. */
  private async close(values: Readonly<Record<string, string>>): Promise<void> {
    const registration = await this.registration()
    for (const notification of (await registration?.getNotifications()) ?? []) {
      const isMeant = Object.entries(values).every(([name, value]) => notification.data?.[name] === value)
      if (isMeant) notification.close()
    }
  }
}

import { directionIn } from '@/core/theme/text_direction'
import type { NotificationTexts } from '@/domain/notifications/notification_content'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import type { NotificationShelf } from './stored_mailbox'

type Registration = Pick<ServiceWorkerRegistration, 'showNotification' | 'getNotifications'>

/** Of one conversation, or of one event, only one notification stands there. */
const tagOf = ({ accountId, categoryType, targetId, eventId }: PushNotification): string =>
  `${accountId}/${categoryType === 'chat' ? targetId : eventId}`

/** The browser's notifications, for the pages and for the service worker alike. */
export class BrowserNotifications extends SystemNotifications {
  constructor(
    /** None before the service worker is there. */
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
      // One that takes another one's place would come without a sound.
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
      // On a full phone one may ring twice, but none is lost.
      await this.shelf.noteTold(notification)
    }
    // It came by the live connection and as a push message. A page that ends before it has rung leaves that to the
    // service worker. It throws where the user has not allowed notifications, or no longer does.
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

  /** Those whose map has all these values. */
  private async close(values: Readonly<Record<string, string>>): Promise<void> {
    const registration = await this.registration()
    for (const notification of (await registration?.getNotifications()) ?? []) {
      const isMeant = Object.entries(values).every(([name, value]) => notification.data?.[name] === value)
      if (isMeant) notification.close()
    }
  }
}

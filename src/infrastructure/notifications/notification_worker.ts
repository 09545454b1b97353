import { orNull, parseJson, record, text } from '@/core/json/json_reader'
import { notifications as texts } from '@/core/texts/notifications'
import { readLanguage } from '@/core/texts/read_language'
import type { NotificationTexts } from '@/domain/notifications/notification_content'
import { PushNotification } from '@/domain/notifications/push_notification'
import { signedInUserIds } from '@/infrastructure/account/token_repository_impl'
import { ServiceClock } from '@/infrastructure/device/service_clock'
import { pendingAccountLogouts } from '@/infrastructure/settings/pending_account_logouts'
import { deviceClock } from '@/platform/calendar/device_time'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'
import { wait } from '@/platform/promises/wait'
import { SealedStorage } from '@/platform/secure_storage/sealed_storage'
import { BrowserNotifications } from './browser_notifications'
import { lettersAreThere, NotificationShelf } from './stored_mailbox'

interface PageWindow {
  readonly visibilityState: DocumentVisibilityState
  postMessage(message: unknown, transfer?: Transferable[]): void
  focus(): Promise<unknown>
}

interface PageWindows {
  matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<readonly PageWindow[]>
  openWindow(address: string): Promise<unknown>
}

/**
 * Handles notifications in the service worker. Perhaps no page is open, so it reads settings and accounts from the
 * storages itself. It keeps no state, because the browser may end it at any time.
 */
export class NotificationWorker {
  private readonly shelf = new NotificationShelf()
  private readonly system: BrowserNotifications

  constructor(
    private readonly pages: PageWindows,
    registration: Pick<ServiceWorkerRegistration, 'showNotification' | 'getNotifications'>,
  ) {
    this.system = new BrowserNotifications(async () => registration, this.shelf, readTexts)
  }

  /**
   * Handles a push message. If it is valid and wanted, shows a notification of the phone, unless the application is
   * visible and shows the message itself.
   */
  async receive(message: string): Promise<void> {
    const { data } = orNull((json) => parseJson(text(json), record))(message) ?? {}
    const preferences = await StoredPreferences.load()
    // A notification has expired only if the phone's clock and the services' clock both say so: the phone's date may be
    // wrong, or corrected meanwhile.
    const ahead = Math.min(new ServiceClock(preferences).told.ahead, 0)
    const notification = PushNotification.parse(data, deviceClock.now() + ahead)
    if (!notification || !(await isWanted(notification, preferences))) return
    // The notification is shown even if it cannot be stored for the pages, for example because the disk is full.
    await this.shelf.leave('arrived', notification).catch(() => {})
    let windows = await this.tellPages()
    if (isInSight(windows)) {
      // A page that is just being closed still counts as visible, and may even take the message.
      await wait(1000)
      windows = await this.windows()
    }
    if (!isInSight(windows)) await this.system.show(notification)
  }

  /** Opens the application, or brings its page to the front, because the user has tapped a notification. */
  async open(tapped: Pick<Notification, 'data' | 'close'>): Promise<void> {
    tapped.close()
    const notification = PushNotification.parseShown(tapped.data)
    // Stored for the page that is opened or focused below.
    if (notification) await this.shelf.leave('opened', notification).catch(() => {})
    const page = await this.findReader()
    try {
      await (page ? page.focus() : this.pages.openWindow('/'))
    } catch {
      // Browsers allow this only shortly after the tap. If it fails, the page of the notification opens at the latest
      // when the user opens the application.
    }
  }

  /**
   * Tells the pages about the notification, and returns the page that runs the application. Others only show that it is
   * open elsewhere.
   */
  private async findReader(): Promise<PageWindow | undefined> {
    const windows = await this.windows()
    const readers = windows.map((window) => {
      const { port1, port2 } = new MessageChannel()
      window.postMessage(lettersAreThere, [port2])
      return new Promise<PageWindow>((found) => {
        port1.onmessage = () => found(window)
      })
    })
    // If no page answers in time, returns the first one: it may still be starting, and reads the notification later.
    return Promise.race([...readers, wait(windows.length > 1 ? 500 : 0).then(() => windows[0])])
  }

  private async tellPages(): Promise<readonly PageWindow[]> {
    const windows = await this.windows()
    for (const window of windows) window.postMessage(lettersAreThere)
    return windows
  }

  private windows(): Promise<readonly PageWindow[]> {
    return this.pages.matchAll({ type: 'window', includeUncontrolled: true })
  }
}

const isInSight = (windows: readonly PageWindow[]) =>
  windows.some(({ visibilityState }) => visibilityState === 'visible')

/** Push messages still come for an account that is signed out, or about to be, until the service knows. */
async function isWanted({ accountId }: PushNotification, preferences: StoredPreferences): Promise<boolean> {
  if (preferences.getBoolean('notifications_enabled') === false) return false
  const leaving = pendingAccountLogouts(preferences)
  const accounts = (await signedInUserIds(new SealedStorage())).filter((userId) => !leaving.has(userId))
  return accountId ? accounts.includes(accountId) : accounts.length > 0
}

async function readTexts(): Promise<NotificationTexts> {
  const language = readLanguage(await StoredPreferences.load())
  const table: Readonly<Record<string, readonly [string, string]>> = texts
  return {
    language,
    getByName: (key) => (Object.hasOwn(table, key) && table[key]?.[language === 'fa' ? 0 : 1]) || key,
  }
}

import { expect } from 'vitest'
import type { Phone } from './phone'

/** Allows notifications, and waits until this many accounts of the phone are registered for push messages. */
export async function receiveNotifications(phone: Phone, accounts = 1) {
  await phone.canStartOffline()
  await phone.allowNotifications()
  const accepted = () =>
    phone.services.received
      .find('POST', '/notification/api/notifications/devices')
      .filter(({ status }) => status === 200)
  await expect.poll(() => accepted().length).toBe(accounts)
}

/**
 * Taps a notification that the phone shows outside of the application. `words` is a part of its title, text or tag.
 * Browsers under test open no window for it: if the application is closed, open it afterwards.
 */
export async function tapNotification(phone: Phone, words: string) {
  await phone.page.context().serviceWorkers().at(-1)?.evaluate(tapHere, words)
}

interface NotificationTap {
  new (type: 'notificationclick', tap: { notification: Notification }): Event
}

/** Runs in the service worker. */
async function tapHere(words: string) {
  const worker = globalThis as unknown as {
    registration: ServiceWorkerRegistration
    NotificationEvent: NotificationTap
  }
  const shown = await worker.registration.getNotifications()
  const notification = shown.find(({ title, body, tag }) => `${title} ${body} ${tag}`.includes(words))
  if (!notification) throw new Error(`No notification says "${words}".`)
  dispatchEvent(new worker.NotificationEvent('notificationclick', { notification }))
}

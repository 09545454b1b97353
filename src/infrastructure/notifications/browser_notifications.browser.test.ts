import { expect, it } from 'vitest'
import { PushNotification } from '@/domain/notifications/push_notification'
import { messageId } from '@/domain/test/sample_ids'
import { BrowserNotifications } from './browser_notifications'
import { NotificationShelf } from './stored_mailbox'

const accountId = crypto.randomUUID()

const said = (n: number) => {
  const notification = PushNotification.fromChat(
    { accountId, peerId: crypto.randomUUID() },
    messageId(n),
    1000,
  )
  if (!notification) throw new Error('There is nothing to tell.')
  return notification
}

/** Creates the notifications of a page, or of the service worker. */
const over = (showNotification: ServiceWorkerRegistration['showNotification']) =>
  new BrowserNotifications(
    async () => ({ getNotifications: async () => [], showNotification }),
    new NotificationShelf(),
    () => ({ language: 'en', getByName: (name) => name }),
  )

it('notifies of each event once, whether the page or the service worker receives it first', async () => {
  const rings: string[] = []
  const ring = async (_: string, { data }: NotificationOptions = {}) => void rings.push(data.eventId)
  const [page, worker] = [over(ring), over(ring)]
  await Promise.all([1, 2, 3].flatMap((n) => [page.show(said(n)), worker.show(said(n))]))
  await worker.show(said(2))
  expect(rings.toSorted()).toEqual([1, 2, 3].map(messageId))

  // If the page is closed before it has shown the notification, the service worker shows it.
  const ending = over(() => Promise.reject(new Error('The page has gone.')))
  await ending.show(said(4))
  await worker.show(said(4))
  expect(rings).toContain(messageId(4))
})

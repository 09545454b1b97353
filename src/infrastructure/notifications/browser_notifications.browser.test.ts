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

it('each event rings once, whether the page or the service worker hears of it first', async () => {
  const rings: string[] = []
  const registration = {
    getNotifications: async () => [],
    showNotification: async (_: string, { data }: NotificationOptions = {}) => void rings.push(data.eventId),
  }
  const [page, worker] = [0, 1].map(
    () =>
      new BrowserNotifications(
        async () => registration,
        new NotificationShelf(),
        () => ({
          language: 'en',
          getByName: (name) => name,
        }),
      ),
  )
  await Promise.all([1, 2, 3].flatMap((n) => [page?.show(said(n)), worker?.show(said(n))]))
  await worker?.show(said(2))
  expect(rings.toSorted()).toEqual([1, 2, 3].map(messageId))
})

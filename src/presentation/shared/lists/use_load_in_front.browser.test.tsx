import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { PushNotification } from '@/domain/notifications/push_notification'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { ManualConnectivity } from '@/platform/connectivity/manual_connectivity'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { showView } from '../testing/show_view'
import { useLoadInFront } from './use_load_in_front'

function View({ load }: { load: () => Promise<void> }) {
  useLoadInFront(load)
  return null
}

/** Shows no notifications to the user, but the page must hear of them all the same. */
const arrivals = new NotificationArrivals({
  accounts: { currentUserId: 'me', captureSession: () => () => true },
  workspaces: { notified: async () => {} },
  preferences: { notificationsEnabled: false },
  receipts: { claimDisplay: async () => false, hasMessage: async () => false },
  lifecycle: { isVisible: true },
  system: { show: async () => {} },
})

const told = (notification: PushNotification | null) => {
  if (notification) arrivals.hear(notification)
}

function showPage(view: ReactNode) {
  const [lifecycle, connectivity] = [new ManualLifecycle(), new ManualConnectivity()]
  const services = new ServiceLocator()
  services.set(NotificationArrivals, arrivals)
  services.set(AppLifecycle, lifecycle)
  services.set(Connectivity, connectivity)
  showView(<ServicesContext value={services}>{view}</ServicesContext>)
  return { lifecycle, connectivity }
}

test('loads when the page opens, when the user or the network comes back, and on news', async () => {
  let loads = 0
  const load = async () => void loads++
  const { lifecycle, connectivity } = showPage(<View load={load} />)
  await expect.poll(() => loads).toBe(1)
  connectivity.setOnline(false)
  connectivity.setOnline(true)
  expect(loads).toBe(2)
  told(PushNotification.fromSystemMessage({ eventId: 'accepted' }, 'me', 0))
  expect(loads).toBe(3)
  told(PushNotification.fromChat({ accountId: 'me', peerId: 'friend' }, 'hello', 0))
  expect(loads).toBe(3)
  lifecycle.setVisible(false)
  await new Promise((resolve) => setTimeout(resolve, 50))
  connectivity.setOnline(false)
  connectivity.setOnline(true)
  told(PushNotification.fromSystemMessage({ eventId: 'paid' }, 'me', 0))
  expect(loads).toBe(3)
  lifecycle.setVisible(true)
  await expect.poll(() => loads).toBe(4)
})

import { expect, test } from 'vitest'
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

test('a page loads when it opens, when its user comes back, and when the network does', async () => {
  const [lifecycle, connectivity] = [new ManualLifecycle(), new ManualConnectivity()]
  const services = new ServiceLocator()
  services.set(AppLifecycle, lifecycle)
  services.set(Connectivity, connectivity)
  let loads = 0
  const load = async () => void loads++
  showView(
    <ServicesContext value={services}>
      <View load={load} />
    </ServicesContext>,
  )
  await expect.poll(() => loads).toBe(1)
  connectivity.setOnline(false)
  connectivity.setOnline(true)
  expect(loads).toBe(2)
  lifecycle.setVisible(false)
  await new Promise((resolve) => setTimeout(resolve, 50))
  connectivity.setOnline(false)
  connectivity.setOnline(true)
  expect(loads).toBe(2)
  lifecycle.setVisible(true)
  await expect.poll(() => loads).toBe(3)
})

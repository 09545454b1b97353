/*
 * Tests `useRetryOnline` through `RetryButton`, with connectivity and page visibility set by hand.
 * A counter in the view shows how often loading was tried.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { ManualConnectivity } from '@/platform/connectivity/manual_connectivity'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { showView } from '../testing/show_view'
import { RetryButton } from './retry_button'

test('tries again once when the network is back, but only while the user can see the page', async () => {
  const [lifecycle, connectivity] = [new ManualLifecycle(), new ManualConnectivity()]
  const services = new ServiceLocator()
  services.set(AppLifecycle, lifecycle)
  services.set(Connectivity, connectivity)
  function List() {
    // `onRetry` closes over the `tries` of its render. The count can reach 2 only if the hook
    // calls the newest function; the first one would set 1 again.
    const [tries, setTries] = useState(0)
    return (
      <>
        <RetryButton onRetry={() => setTries(tries + 1)} />
        <p>{`tries: ${tries}`}</p>
      </>
    )
  }
  showView(
    <ServicesContext value={services}>
      <List />
    </ServicesContext>,
  )
  const comeBack = () => {
    for (const isOnline of [false, true]) connectivity.setOnline(isOnline)
  }
  await expect.element(page.getByText('tries: 0')).toBeVisible()
  comeBack()
  await expect.element(page.getByText('tries: 1')).toBeVisible()
  lifecycle.setVisible(false)
  comeBack()
  // Longer than the hook's pause of 500 ms, so a retry that ignored the hidden page would have
  // shown by now.
  await new Promise((resolve) => setTimeout(resolve, 700))
  expect(page.getByText('tries: 1').query()).not.toBeNull()
  // The return of the network was remembered while the page was hidden, so showing the page is
  // enough to start the retry.
  lifecycle.setVisible(true)
  await expect.element(page.getByText('tries: 2')).toBeVisible()
})

import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { showView } from '@/presentation/shared/testing/show_view'
import { SportsProfileRouteBuilder } from '../routing/sports_profile_route_builder'
import { useRelationshipReports } from './use_relationship_reports'

const services = new ServiceLocator()
const noPage = () => null
services.set(SportsProfileRouteBuilder, {
  buildProfile: noPage,
  buildSettings: noPage,
  buildRequests: noPage,
})

const status = {
  requestId: 'r1',
  categoryId: 'c1',
  studentId: 'athlete',
  currentMentorId: 'another coach',
  status: 'pending',
  canAccept: false,
  hasActivePair: false,
} as const

let tell: ReturnType<typeof useRelationshipReports>

function Requests() {
  tell = useRelationshipReports('coach')
  return <p>Requests</p>
}

test('says why a request cannot be accepted, without a dialog if the user has gone on to another page', async () => {
  const navigator = showView(
    <ServicesContext value={services}>
      <Requests />
    </ServicesContext>,
  )
  await expect.element(page.getByText('Requests')).toBeVisible()
  navigator.open(() => <p>Profile</p>)
  tell({ type: 'blocked', status })
  await expect.element(page.getByRole('alert')).toHaveTextContent(/already has an active coach/)
  expect(navigator.openRoutes).toHaveLength(1)
})

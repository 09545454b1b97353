import { expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { signedInPhone, signIn } from '@/composition/test/signed_in_phone'
import { TokenRepository } from '@/domain/account/token_repository'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { RelationshipRequestedEvent } from '@/domain/sports_profile/relationship_requested_event'
import { PushDeviceRemoteDataSource } from '@/infrastructure/notifications/push_device_remote_data_source'
import { athlete, coach } from '../../../local_services/people/first_people'

const running = runningServices()

const devices = '/notification/api/notifications/devices'
const wording = { title: 'سلام', body: 'سلام' }

/** Returns how many push messages the services send for one notification to the coach, and for one to the athlete. */
function reached(): number[] {
  return [coach, athlete].map(({ id }) => {
    const { outbox } = running.services
    const before = outbox.messages.length
    running.services.tell(id, { fa: wording, en: wording })
    return outbox.messages.length - before
  })
}

/** The coach's phone, on which the athlete has signed in too; both get push messages. */
async function sharedPhone() {
  const device = memoryDevice()
  const { services } = await signedInPhone(running, coach, device)
  services.get(StartupTasks).runAfterFirstFrame()
  await signIn(services.get, running, athlete)
  expect(reached()).toEqual([0, 0])
  device.permission.change('allowed')
  await expect.poll(reached).toEqual([1, 1])
  return { device, get: services.get }
}

it('ends the push messages of an account that signed out offline as soon as there is a network', async () => {
  const { device, get } = await sharedPhone()
  device.connectivity.setOnline(false)
  await get(AuthStateManager).logoutAccount(coach.id)
  device.connectivity.setOnline(true)
  await expect.poll(reached).toEqual([0, 1])
  expect(device.pushPlatform.identifier).not.toBe(null)

  // The last account to sign out also ends the browser's subscription, even if the service goes on sending.
  device.connectivity.setOnline(false)
  await get(AuthStateManager).logoutAccount(athlete.id)
  await expect.poll(() => device.pushPlatform.identifier).toBe(null)
  expect(reached()).toEqual([0, 1])
  device.connectivity.setOnline(true)
  await expect.poll(reached).toEqual([0, 0])
})

it('finishes an interrupted sign-out at the next start, and does not try forever to revoke a registration', async () => {
  const { device, get } = await sharedPhone()
  // As if the application had ended in the middle of a sign-out.
  await get(TokenRepository).deleteTokens(coach.id)
  const { faults, received } = running.services
  faults.order({ method: 'DELETE', path: devices, answer: { status: 503 } })
  const services = await composeApplication(device.ground)
  services.get(StartupTasks).runAfterFirstFrame()
  await expect.poll(reached).toEqual([0, 1])
  expect(received.find('DELETE', devices).map(({ status }) => status)).toEqual([503, 204])

  faults.order({ method: 'DELETE', path: devices, answer: { status: 410 } })
  await services.get(AuthStateManager).logoutAccount(athlete.id)
  await expect.poll(() => received.find('DELETE', devices).length).toBe(3)
  await signIn(services.get, running, coach)
  await expect.poll(reached).toEqual([1, 1])
  expect(received.find('DELETE', devices)).toHaveLength(3)
})

it("follows the permission and the user's setting, even if they change during a registration", async () => {
  const { device, get } = await sharedPhone()
  device.permission.change('refused')
  await expect.poll(reached).toEqual([0, 0])
  device.permission.change('allowed')
  await expect.poll(reached).toEqual([1, 1])

  const { received } = running.services
  const preferences = get(UserPreferencesRepository)
  await preferences.setNotificationsEnabled(false)
  await expect.poll(reached).toEqual([0, 0])
  received.clear()
  const register = vi.spyOn(PushDeviceRemoteDataSource.prototype, 'register')
  register.mockImplementationOnce(async function (this: PushDeviceRemoteDataSource, registration) {
    await preferences.setNotificationsEnabled(false)
    return this.register(registration)
  })
  await preferences.setNotificationsEnabled(true)
  const statuses = () => ['POST', 'DELETE'].map((method) => received.find(method, devices)[0]?.status)
  await expect.poll(statuses).toEqual([200, 204])
  expect(reached()).toEqual([0, 0])
  expect(received.find('POST', devices)).toHaveLength(1)
})

it('registers again if its stored record is damaged', async () => {
  const { device } = await sharedPhone()
  await device.storage.write('push_registry_v1', '{"revision":')
  device.permission.change('allowed')
  await expect.poll(reached).toEqual([2, 2])
})

it('asks for the permission only once, after a tap, when the user starts to wait for an answer', async () => {
  const device = memoryDevice()
  // The user closes the browser's question without an answer.
  device.permission.answer = 'undecided'
  for (const start of ['without a tap', 'first tap', 'later']) {
    const { get } = await composeApplication(device.ground)
    device.permission.hasJustTapped = start !== 'without a tap'
    for (const request of 'ab') get(DomainEventPublisher).publish(new RelationshipRequestedEvent(request))
    await expect.poll(() => device.permission.questions).toBe(start === 'without a tap' ? 0 : 1)
  }
  expect(device.permission.questions).toBe(1)
})

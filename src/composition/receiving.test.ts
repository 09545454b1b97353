import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { AccountContext } from '@/core/context/account_context'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { coach, friend } from '../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'
import { memoryDevice } from './memory_device'
import { signedInPhone } from './signed_in_phone'
import { StartupTasks } from './startup_tasks'

let running: RunningLocalServices
let phones: ServiceLocator[]

const conversation = { accountId: coach.id, peerId: friend.id }

async function phoneOf(person: { id: string; mobile: string }, device = memoryDevice()) {
  const { services } = await signedInPhone(running, person, device)
  phones.push(services)
  services.get(StartupTasks).runAfterFirstFrame()
  await isOpen(services, person)
  return { services, device }
}

const gate = (services: ServiceLocator, { id }: { id: string }) =>
  AccountContext.run(id, () => services.get(EventGateService).getState())

const isOpen = (services: ServiceLocator, person: { id: string }) =>
  expect.poll(() => gate(services, person)).toBe('open')

const messagesOn = async (services: ServiceLocator) =>
  (await services.get(PrivateMessageRepository).getMessages(conversation)).map(({ messageId }) => messageId)

beforeEach(async () => {
  phones = []
  running = await startLocalServices({ print: () => {} })
  vi.stubGlobal('location', { origin: running.origin })
  vi.stubGlobal('WebSocket', NodeWebSocket)
})

afterEach(async () => {
  for (const phone of phones) {
    for (const { userId } of phone.get(AuthStateManager).accounts) {
      phone.get(SocketAuthCoordinator).retireAccount(userId)
    }
  }
  vi.unstubAllGlobals()
  await running.close()
})

it('receives a message live, and timed ones that had waited', async () => {
  const { residents } = running.services
  const { services, device } = await phoneOf(coach)
  const live = residents.say(coach.id, 'سلام')
  await expect.poll(() => messagesOn(services)).toEqual([live])

  device.connectivity.setOnline(false)
  await expect.poll(() => gate(services, coach)).toBe('closed')
  const waiting = [1, 2].map((n) => residents.say(coach.id, `${n}`, { ttlSeconds: 30 }))
  device.connectivity.setOnline(true)
  await expect.poll(() => messagesOn(services), { timeout: 4_000 }).toEqual([waiting[1], waiting[0], live])
  await isOpen(services, coach)
})

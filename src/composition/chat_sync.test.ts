import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { AccountContext } from '@/core/context/account_context'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { coach } from '../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'
import { memoryDevice } from './memory_device'
import { signedInPhone } from './signed_in_phone'
import { StartupTasks } from './startup_tasks'

let running: RunningLocalServices
let phones: ServiceLocator[]

beforeEach(async () => {
  phones = []
  running = await startLocalServices({ print: () => {} })
  vi.stubGlobal('location', { origin: running.origin })
  vi.stubGlobal('WebSocket', NodeWebSocket)
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  })
})

afterEach(async () => {
  for (const phone of phones) {
    for (const { userId } of phone.get(AuthStateManager).accounts) {
      phone.get(SocketAuthCoordinator).retireAccount(userId)
    }
  }
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await running.close()
})

const gate = (services: ServiceLocator) =>
  AccountContext.run(coach.id, () => services.get(EventGateService).getState())

type Phone = Awaited<ReturnType<typeof phone>>

async function phone(device = memoryDevice()) {
  const { services } = await signedInPhone(running, coach, device)
  phones.push(services)
  services.get(StartupTasks).runAfterFirstFrame()
  await expect.poll(() => gate(services)).toBe('open')
  return { services, device }
}

async function goAway({ services, device }: Phone) {
  device.connectivity.setOnline(false)
  await expect.poll(() => gate(services)).toBe('closed')
}

async function comeBack({ services, device }: Phone) {
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => gate(services)).toBe('open')
}

const find = (event: string) => running.services.received.find('PUSH', event).length

async function chats({ services }: Phone) {
  const page = await services.get(ChatRepository).getChatsPageForUser(coach.id)
  return page.ok ? page.value : []
}

const countMessages = async ({ device }: Phone) =>
  (await device.database.first<{ n: number }>('SELECT COUNT(*) AS n FROM private_messages'))?.n

it('knows the newest first of 5,000 messages in 200 chats, and then all', { timeout: 60_000 }, async () => {
  const away = await phone()
  await goAway(away)
  const people = running.services.residents.fillInbox(coach.id, { people: 200, messages: 5000 })
  const newest = people.toReversed().slice(0, 30)
  await comeBack(away)
  await expect.poll(async () => (await chats(away)).map(({ peerId }) => peerId)).toEqual(newest)
  const firstRequest = () => running.services.received.find('PUSH', 'ordinary.delivery.request')[0]?.body
  await expect.poll(firstRequest).toMatchObject({ operation: 'page', peerUserId: newest[0] })

  await expect.poll(() => countMessages(away), { timeout: 50_000 }).toBe(5000)
  const isSettled = async () =>
    (await chats(away)).every(
      ({ hasPendingDelivery, historyRecoveryNeeded, unreadMessageCount }) =>
        !hasPendingDelivery && !historyRecoveryNeeded && unreadMessageCount === 25,
    )
  await expect.poll(isSettled, { timeout: 20_000 }).toBe(true)
  const asked = find('ordinary.delivery.request')
  await goAway(away)
  await comeBack(away)
  await vi.advanceTimersByTimeAsync(2_000)
  expect(find('ordinary.delivery.request')).toBe(asked)
})

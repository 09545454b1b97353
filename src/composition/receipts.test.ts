/*
 * Runs one signed-in phone against local chat services and follows the receipts it owes, from the
 * database to the pushes that the services record. Each test lets a message arrive with `receive`,
 * marks it with `see`, then compares `owed`, what is still stored, with `pushed`, what was sent.
 * The helpers use the shared `services`, which the first test replaces halfway to play a restart.
 * Timers are faked but keep running, so waits can be skipped and polling still works.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import { AccountContext } from '@/core/context/account_context'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { SeenReceiptRepository } from '@/domain/repositories/seen_receipt_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { coach, friend } from '../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'
import type { memoryDevice } from './memory_device'
import { composeApplication } from './service_locator'
import { signedInPhone } from './signed_in_phone'
import { StartupTasks } from './startup_tasks'

let running: RunningLocalServices
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator

beforeEach(async () => {
  running = await startLocalServices({ print: () => {} })
  vi.stubGlobal('location', { origin: running.origin })
  vi.stubGlobal('WebSocket', NodeWebSocket)
  // With shouldAdvanceTime the faked clock moves along with the real one, so retries fire by
  // themselves and a test may also jump ahead. What is not listed in toFake stays real.
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  })
  ;({ device, services } = await signedInPhone(running, coach))
  services.get(StartupTasks).runAfterFirstFrame()
  const gate = () => AccountContext.run(coach.id, () => services.get(EventGateService).getState())
  await expect.poll(gate).toBe('open')
})

afterEach(async () => {
  // The account is retired while the services still run, before the globals it was set up with are
  // taken away. `services` is by then whichever application the test composed last.
  services.get(SocketAuthCoordinator).retireAccount(coach.id)
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await running.close()
})

/** Mina writes, and the message arrives. */
async function receive(text: string, ttlSeconds?: number): Promise<string> {
  // The id is known as soon as the message is said; polling waits until the phone has stored it,
  // since a receipt for it makes sense only then.
  const messageId = running.services.residents.say(coach.id, text, { ttlSeconds })
  const find = () => services.get(PrivateMessageRepository).findByMessageId(coach.id, messageId)
  await expect.poll(find).not.toBeNull()
  return messageId
}

const see = (messageId: string) =>
  services.get(SendPrivateMessageSeenUseCase).call(coach.id, { senderId: friend.id, messageId })

const pushed = (event: string) => running.services.received.find('PUSH', event).map(({ body }) => body)

/**
 * Counts what is still to be sent, in the order ordinary seen ranges, timed seen messages,
 * deliveries: [1, 1, 0] means one of each seen kind and no delivery.
 */
async function owed() {
  const receipts = services.get(SeenReceiptRepository)
  const ranges = await receipts.pendingOrdinarySeen(coach.id)
  const seen = await receipts.pendingTimedSeen(coach.id)
  return [ranges.length, seen.length, (await receipts.pendingDeliveries(coach.id)).length]
}

it('tells what has arrived and what was seen, though the phone was switched off in between', async () => {
  const ordinary = await receive('سلام')
  const timed = await receive('زود می‌رود', 30)
  // Only the timed message is reported as delivered; the ordinary one, which came first, must not
  // appear in the list.
  const delivered = { deliveredMessages: [{ messageId: timed, senderUserId: friend.id }], isRead: false }
  await expect.poll(() => pushed('sync.delivery.messages.update')).toEqual([delivered])
  await expect.poll(owed).toEqual([0, 0, 0])

  device.connectivity.setOnline(false)
  await see(ordinary)
  await see(timed)
  services.get(SocketAuthCoordinator).retireAccount(coach.id)
  // The same device.ground carries the stored receipts over to the new application, which plays
  // the restart. It starts offline, so both receipts are still owed and nothing has been pushed.
  // Assigning to `services` makes `owed` read from the new application.
  services = await composeApplication(device.ground)
  services.get(StartupTasks).runAfterFirstFrame()
  expect([await owed(), pushed('seen.range'), pushed('seen.message')]).toEqual([[1, 1, 0], [], []])
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(owed).toEqual([0, 0, 0])
  // With a single ordinary message seen, the range begins and ends with the same id.
  const range = { peerUserId: friend.id, fromMessageId: ordinary, toMessageId: ordinary }
  expect(pushed('seen.range')).toEqual([range])
  expect(pushed('seen.message')).toEqual([{ messageIds: [timed], senderUserId: friend.id }])
})

it('lets no refused receipt hold up the others, and waits as long as the service wants', async () => {
  const refuse = (reason: string) =>
    running.services.faults.order({
      method: 'PUSH',
      path: 'seen.range',
      answer: { status: 409, body: { reason, retryAfterMs: 300 } },
    })
  refuse('seen_range_too_large')
  await see(await receive('1'))
  await expect.poll(() => pushed('seen.range')).toHaveLength(1)
  refuse('busy')
  await see(await receive('2'))
  // Refused pushes are recorded too: one for '1', then one for '2' that is told to wait 300 ms,
  // and its repetition, which makes 3. Message '3' adds the fourth. The one receipt still owed is
  // that of '1'.
  await expect.poll(() => pushed('seen.range')).toHaveLength(3)
  // The refused one stays written down, and is not sent again and again.
  await expect.poll(owed).toEqual([1, 0, 0])
  await see(await receive('3'))
  await expect.poll(() => pushed('seen.range')).toHaveLength(4)
  await expect.poll(owed).toEqual([1, 0, 0])
})

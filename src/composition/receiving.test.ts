/*
 * Runs whole phones against local chat services and checks what ends up in their databases when
 * events come live, late, damaged, in the wrong order or after a time offline. `phoneOf` signs a
 * person in and waits until the event gate is open; `say`, `write` and `see` then cause traffic,
 * and `read`, `statuses`, `chat` and `picture` look at the result. Events take their time, so
 * results are mostly polled for. Faults are ordered before the step that should run into them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/use_cases/private_message/send_private_message_seen_use_case'
import { SendPrivateMessageUseCase } from '@/application/use_cases/private_message/send_private_message_use_case'
import { AccountContext } from '@/core/context/account_context'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { messageId as sampleId } from '@/domain/value_objects/test/sample_ids'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import type { FaultOrder } from '../../local_services/frame/faults'
import { athlete, coach, friend } from '../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'
import { memoryDevice } from './memory_device'
import { signedInPhone, signIn } from './signed_in_phone'
import { StartupTasks } from './startup_tasks'

interface Person {
  readonly id: string
  readonly mobile: string
}

let running: RunningLocalServices
let phones: ServiceLocator[]

const withMina = { accountId: coach.id, peerId: friend.id }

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
  // A phone may hold several accounts, as in the test with two on one device, and each has to be
  // retired before the services close.
  for (const phone of phones) {
    for (const { userId } of phone.get(AuthStateManager).accounts) {
      phone.get(SocketAuthCoordinator).retireAccount(userId)
    }
  }
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await running.close()
})

/**
 * Without a device each call makes a new one, so two calls for the same person give two separate
 * devices. The phone is listed before the wait for the gate, so that it is retired afterwards even
 * if the gate never opens.
 */
async function phoneOf(person: Person, device = memoryDevice()) {
  const { services } = await signedInPhone(running, person, device)
  phones.push(services)
  services.get(StartupTasks).runAfterFirstFrame()
  await isOpen(services, person)
  return { services, device }
}

/**
 * The state is asked for inside the context of the account, because two accounts on one phone are
 * asked about separately.
 */
const gate = (services: ServiceLocator, { id }: Person) =>
  AccountContext.run(id, () => services.get(EventGateService).getState())

const isOpen = (services: ServiceLocator, person: Person) =>
  expect.poll(() => gate(services, person)).toBe('open')

/** The words of a conversation as its user reads them, oldest first; null for what cannot be opened. */
async function read(services: ServiceLocator, conversation: Conversation) {
  // The repository gives the newest message first. toReversed turns a copy around, so the words
  // come out in the order in which they were written.
  const messages = await services.get(PrivateMessageRepository).getMessages(conversation)
  const opened = await services.get(DecryptMessageListUseCase).call(messages.toReversed())
  return opened.map(({ status, message }) => (status === 'success' ? message.payload.content : null))
}

/**
 * Newest first, the opposite of `read`: the last message said is the first status.
 */
const statuses = async (services: ServiceLocator, conversation: Conversation) =>
  (await services.get(PrivateMessageRepository).getMessages(conversation)).map(({ status }) => status)

async function chat(services: ServiceLocator, conversation: Conversation) {
  const found = await services.get(ChatRepository).getChatByPeerId(conversation)
  return found.ok ? found.value : null
}

const say = (text: string, ttlSeconds?: number) =>
  running.services.residents.say(coach.id, text, { ttlSeconds })

async function write(
  services: ServiceLocator,
  { accountId, peerId }: Conversation,
  text: string,
  ttl?: number,
) {
  // The encryption type is set after the spread, so it wins over whatever plainPayload put there.
  const payload = { ...plainPayload(text, ttl), encryptionType: 'e2ee' } as const
  const params = { receiverId: peerId, payload, type: 'text' } as const
  const sent = await services.get(SendPrivateMessageUseCase).call(accountId, params)
  // A failed send stops the test here, instead of showing up later as a poll that runs out of
  // time.
  if (!sent.ok) throw new Error(String(sent.failure))
}

/**
 * Marks the newest message, whoever wrote it, as seen. The order of getMessages makes it the first
 * element.
 */
async function see(services: ServiceLocator, { accountId, peerId }: Conversation) {
  const [newest] = await services.get(PrivateMessageRepository).getMessages({ accountId, peerId })
  const params = { senderId: peerId, messageId: newest?.messageId ?? '' }
  expect(await services.get(SendPrivateMessageSeenUseCase).call(accountId, params)).toMatchObject({
    ok: true,
  })
}

it('takes in what is said now, and what had waited', async () => {
  const { services, device } = await phoneOf(coach)
  say('1')
  await expect.poll(() => read(services, withMina)).toEqual(['1'])
  device.connectivity.setOnline(false)
  // Going offline takes effect after a while. Only when the gate is closed is it certain that '2'
  // and '3' have to wait, and do not slip through as live messages.
  await expect.poll(() => gate(services, coach)).toBe('closed')
  say('2', 30)
  say('3', 30)
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => read(services, withMina)).toEqual(['1', '2', '3'])
  await isOpen(services, coach)
})

/** What the user sees of a conversation: who has written what, what was seen, and the row on the list. */
async function picture(services: ServiceLocator, conversation: Conversation) {
  const messages = await services.get(PrivateMessageRepository).getMessages(conversation)
  const found = await chat(services, conversation)
  const { lastMessageId, lastMessageStatus, unreadMessageCount } = found ?? {}
  return [
    messages.map(({ messageId, senderId, status }) => [messageId, senderId, status]),
    { lastMessageId, lastMessageStatus, unreadMessageCount },
  ]
}

it('shows the same on two devices of one account', async () => {
  const { services: phone } = await phoneOf(coach)
  const { services: tablet } = await phoneOf(coach)
  say('سلام')
  await expect.poll(() => chat(tablet, withMina)).toMatchObject({ unreadMessageCount: 1 })
  await see(phone, withMina)
  // An ordinary message, without a time to live, so it stays for the comparison below.
  await write(phone, withMina, 'خوبم')
  // Mina answers when she has seen it.
  await expect.poll(() => statuses(phone, withMina)).toEqual(['sentSuccess', 'seen', 'seen'])
  // The phone is read once, after its statuses have settled, and the tablet is polled until it
  // gives the same picture.
  await expect.poll(async () => [await picture(tablet, withMina)]).toEqual([await picture(phone, withMina)])
})

it('keeps two accounts on one device apart', async () => {
  const { services } = await phoneOf(coach)
  await signIn(services, running, athlete)
  await isOpen(services, athlete)
  // The same conversation from its two ends: the accounts swap places, though both are stored on
  // one phone. The sender counts 0 unread and the receiver 1, and once the athlete has seen it,
  // the status on the side of the coach changes as well.
  const ofCoach = { accountId: coach.id, peerId: athlete.id }
  const ofAthlete = { accountId: athlete.id, peerId: coach.id }
  await write(services, ofCoach, 'سلام')
  await expect.poll(() => read(services, ofAthlete)).toEqual(['سلام'])
  expect(await chat(services, ofCoach)).toMatchObject({ unreadMessageCount: 0 })
  expect(await chat(services, ofAthlete)).toMatchObject({ unreadMessageCount: 1 })
  await see(services, ofAthlete)
  await expect.poll(() => statuses(services, ofCoach)).toEqual(['seen'])
})

it('lets nothing damaged or misdirected keep out the rest', async () => {
  const { services } = await phoneOf(coach)
  const message = {
    messageId: sampleId(1),
    senderUserId: friend.id,
    receiverUserId: coach.id,
    type: 'text',
    value: '{"content"',
    dateTime: 1,
  }
  // Each copy breaks one field: the id, the receiver, the sender or the time. None of the four may
  // add a row to this conversation. The unbroken `message` is sent after them; its envelope is
  // right but its value is cut-off JSON, so it is kept and reads as null. Its time of 1 puts it
  // before the real one.
  const wrong = [
    { ...message, messageId: 'none' },
    { ...message, receiverUserId: athlete.id },
    { ...message, senderUserId: coach.id },
    { ...message, dateTime: 'soon' },
  ]
  for (const one of [...wrong, message]) running.services.send(coach.id, 'receive.message', one)
  say('سلام')
  await expect.poll(() => read(services, withMina)).toEqual([null, 'سلام'])
})

it('knows that a timed message was seen, though the news come before its confirmation', async () => {
  const { services } = await phoneOf(coach)
  // Holds back the confirmation by a second, so that the news of Mina having seen the message can
  // overtake it. Without that the usual order would be tested.
  running.services.faults.order({ method: 'EVENT', path: 'send.success.message', delay: 1_000 })
  await write(services, withMina, 'زود می‌رود', 60)
  const find = () => services.get(PrivateMessageRepository).getMessages(withMina)
  await expect.poll(find).toContainEqual(expect.objectContaining({ senderId: coach.id, status: 'seen' }))
  const [own] = (await find()).filter(({ senderId }) => senderId === coach.id)
  // The message lives 60 seconds, so more than 50 must be left, with 10 to spare for the test
  // itself. An expiry that was never set fails here too.
  expect(own?.expiresAt).toBeGreaterThan(Date.now() + 50_000)
})

// Each row gives the kind of traffic, its path and how it goes wrong. The faults hit the request,
// a chunk or the completion, and the outcome must be the same for all of them.
it.each<[FaultOrder['method'], string, FaultOrder['answer']]>([
  ['PUSH', 'sync.offline.messages.request', 'refused'],
  ['PUSH', 'sync.offline.messages.request', 'lost'],
  ['PUSH', 'sync.offline.messages.request', 'silent'],
  ['PUSH', 'sync.offline.messages.request', { status: 409, body: { reason: 'busy', retryAfterMs: 500 } }],
  ['EVENT', 'sync.offline.messages.chunk', 'refused'],
  ['EVENT', 'sync.offline.messages.completed', 'silent'],
  ['EVENT', 'sync.offline.messages.completed', 'nonsense'],
])('catches up in the end when %s %s ends as %o', async (method, path, answer) => {
  const { services, device } = await phoneOf(coach)
  device.connectivity.setOnline(false)
  say('1', 30)
  say('2', 30)
  // Ordered while the phone is offline, so that the catching up after the reconnection meets the
  // fault.
  running.services.faults.order({ method, path, answer })
  device.connectivity.setOnline(true)
  await vi.advanceTimersByTimeAsync(1_500)
  // The faults take different times to get over, so the clock moves on by half a second at a time
  // until the gate opens. The async variant also lets promises settle between timers, which the
  // recovery needs to make progress.
  while (gate(services, coach) !== 'open') await vi.advanceTimersByTimeAsync(500)
  await expect.poll(() => read(services, withMina)).toEqual(['1', '2'])
})

it('keeps the order of what comes while it catches up', async () => {
  const { services, device } = await phoneOf(coach)
  device.connectivity.setOnline(false)
  // Delaying the completion by 700 ms keeps the gate in 'syncing' long enough to send live events
  // into it.
  running.services.faults.order({ method: 'EVENT', path: 'sync.offline.messages.completed', delay: 700 })
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => gate(services, coach)).toBe('syncing')
  const id = say('سلام')
  const range = { senderUserId: friend.id, receiverUserId: coach.id, fromMessageId: id, toMessageId: id }
  // The receipt names the message sent just before it, and the coach as its receiver. Nothing is
  // applied while the phone is syncing, so the statuses are empty at first. Afterwards the one
  // message must be 'seen', which shows that the receipt was not lost.
  running.services.send(coach.id, 'seen.range', { forUserId: coach.id, ...range, seenDateTime: Date.now() })
  expect(await statuses(services, withMina)).toEqual([])
  await expect.poll(() => statuses(services, withMina)).toEqual(['seen'])
})

it('lets timed messages go, on either side, when their time is over', async () => {
  const { services } = await phoneOf(coach)
  const database = services.get(AppDatabase)
  // Asks the table itself, over all conversations, so a timed message that was merely left out of
  // a list would still be counted.
  const timed = async () =>
    (await database.all('SELECT 1 FROM private_messages WHERE ttl_seconds IS NOT NULL')).length
  // Both timed messages live one second: this one from Mina goes after the coach has seen it, and
  // '2' after Mina has. That leaves no timed row and a single status.
  say('1', 1)
  await expect.poll(() => read(services, withMina)).toEqual(['1'])
  await see(services, withMina)
  await write(services, withMina, '2', 1)
  // Her answer is all that is left.
  await expect
    .poll(async () => [await timed(), await statuses(services, withMina)])
    .toEqual([0, ['sentSuccess']])
})

import { beforeEach, expect, it, vi } from 'vitest'
import { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import {
  type SendPrivateMessageParams,
  SendPrivateMessageUseCase,
} from '@/application/chat/messages/send_private_message_use_case'
import { ChatCooldownService } from '@/application/chat/sending/chat_cooldown_service'
import { PendingStatusSync } from '@/application/chat/sending/pending_status_sync'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendRejectedEvent,
} from '@/domain/chat/messages/sending_events'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
let phone: ConnectedPhone

beforeEach(async () => {
  phones.services.residents.letters.register(athlete.id)
  // The friend takes her time, so that no message is seen during a test.
  phones.services.residents.moment = 60_000
  phone = await phones.take()
})

async function send(
  text: string,
  params: Partial<SendPrivateMessageParams> = {},
  ttl?: number,
): Promise<PrivateMessage> {
  const payload = { ...plainPayload(text, ttl), encryptionType: 'e2ee' } as const
  const sent = await phone
    .get(SendPrivateMessageUseCase)
    .call(coach.id, { receiverId: friend.id, payload, type: 'text', ...params })
  if (!sent.ok) throw new Error(String(sent.failure))
  return sent.value
}

const statusOf = async ({ id }: PrivateMessage) =>
  (await phone.get(PrivateMessageRepository).findByLocalId(id ?? 0))?.status
const heard = () => phones.services.residents.read.map(({ text }) => text)

/** Returns the texts that the friend has received, and the status of each message on the phone. */
const outcome = async (messages: readonly PrivateMessage[]) => [
  heard(),
  await Promise.all(messages.map(statusOf)),
]

/** Advances the clock in steps of a second, for example until the phone stops waiting for an answer. */
async function pass(seconds: number) {
  for (let second = 0; second < seconds; second++) await vi.advanceTimersByTimeAsync(1_000)
}

const order = (answer: FaultOrder['answer'], event = 'send.message', method = 'PUSH') =>
  phones.services.faults.order({ method, path: event, answer })

it('stores messages while another one waits until its conversation is cleared', async () => {
  void send('here', { isWanted: () => new Promise(() => {}) })
  await send('elsewhere', { receiverId: athlete.id })
})

it('sends messages that the peer can read: a text, a timed text and a reply', async () => {
  const text = await send('سلام')
  await expect.poll(() => statusOf(text)).toBe('sentSuccess')
  const { messageId } = (await phone.get(PrivateMessageRepository).findByLocalId(text.id ?? 0)) ?? {}
  await send('زود می‌رود', {}, 30)
  await send('پاسخ', { replyToMessageId: messageId })
  await expect
    .poll(() => phones.services.residents.read)
    .toMatchObject([
      { text: 'سلام', quote: null },
      { text: 'زود می‌رود', quote: null },
      { text: 'پاسخ', quote: 'سلام' },
    ])
})

const busy = { status: 409, body: { reason: 'busy', retryAfterMs: 300 } }
const unsure = { status: 409, body: { reason: 'push_failed', outcome: 'unknown' } }

it.each<Partial<FaultOrder>>([
  { answer: 'refused' },
  { answer: 'lost' },
  { answer: 'cut' },
  { answer: 'nonsense' },
  { answer: 'silent' },
  { answer: busy },
  { answer: unsure },
  { delay: 12_000 },
  { method: 'EVENT', path: 'send.success.message', answer: 'silent' },
  { method: 'EVENT', path: 'send.success.message', answer: 'lost' },
])('sends each message once and in order, even if the first one meets %o', async (fault) => {
  const failures: unknown[] = []
  phone
    .get(DomainEventStream)
    .on(PrivateMessageSendFailedEvent)
    .subscribe((one) => failures.push(one))
  phones.services.faults.order({ method: 'PUSH', path: 'send.message', ...fault })
  const messages = [await send('1'), await send('2'), await send('3')]
  await pass(13)
  await expect.poll(() => outcome(messages)).toEqual([['1', '2', '3'], Array(3).fill('sentSuccess')])
  expect(failures).toEqual([])
})

it.each<[what: string, interrupt: () => unknown]>([
  ['the token expires', () => phones.services.expireTokens(coach.id)],
  ['the service starts anew', () => phones.services.restart()],
  ['the network goes and comes', () => phone.device.connectivity.setOnline(false)],
  ['the application ends', async () => (phone = await phones.restart(phone))],
])('sends each message once and in order, even if %s', async (_, interrupt) => {
  const messages = [await send('1'), await send('2'), await send('3')]
  await interrupt()
  messages.push(await send('4'), await send('5'))
  phone.device.connectivity.setOnline(true)
  await pass(5)
  const words = ['1', '2', '3', '4', '5']
  await expect.poll(() => outcome(messages)).toEqual([words, Array(5).fill('sentSuccess')])
})

it.each<Partial<FaultOrder>>([{ delay: 5_000 }, { answer: unsure, times: 3 }])(
  'sends nothing before a lost message, even while the question about its status meets %o',
  async (fault) => {
    const { faults } = phones.services
    faults.order({ method: 'PUSH', path: 'send.message', answer: 'refused' })
    faults.order({ method: 'PUSH', path: 'sync.pending.messages.request', ...fault })
    const messages = [await send('1'), await send('2'), await send('3')]
    await expect.poll(() => outcome(messages)).toEqual([['1', '2', '3'], Array(3).fill('sentSuccess')])
  },
)

it('marks a message as failed after it was lost several times, and sends the next one', async () => {
  phones.services.faults.order({ method: 'PUSH', path: 'send.message', times: 3, answer: 'refused' })
  const messages = [await send('1'), await send('2')]
  await pass(13)
  await expect.poll(() => outcome(messages)).toEqual([['2'], ['failed', 'sentSuccess']])
})

it.each<[reason: string, status: string | undefined, news: object]>([
  ['blocked', 'failed', { localIds: [1], notice: null }],
  ['subscription_unavailable', 'failed', { notice: { messageKey: 'chat.error.subscription_unavailable' } }],
  ['subscription_required', undefined, { localId: 1, messageKey: 'chat.error.subscription_required' }],
  ['conversation_permission_denied', undefined, { messageKey: 'chat.error.conversation_permission_denied' }],
])(
  'marks a message as failed, or removes it, if the service refuses it with "%s"',
  async (reason, status, event) => {
    const news: unknown[] = []
    const events = phone.get(DomainEventStream)
    events.on(PrivateMessageSendFailedEvent).subscribe((one) => news.push(one))
    events.on(PrivateMessageSendRejectedEvent).subscribe((one) => news.push(one))
    order({ status: 409, body: { reason } })
    const message = await send('1')
    await expect.poll(() => news).toMatchObject([event])
    expect(await statusOf(message)).toBe(status)
    const hasBlocked = phone.get(PresenceCacheFactory).forAccount(coach.id).get(friend.id)?.hasBlockedMe
    expect(hasBlocked ?? false).toBe(reason === 'blocked')
  },
)

it('removes a message that is refused only after it seemed to be lost', async () => {
  const refusal = { status: 409, body: { reason: 'subscription_required' } }
  phones.services.faults.order({
    method: 'PUSH',
    path: 'send.message',
    answer: refusal,
    delay: 1_000,
    times: 2,
  })
  const message = await send('1')
  await expect.poll(() => statusOf(message)).toBe('sentToServer')
  await phone.get(PendingStatusSync).ask(coach.id)
  await expect.poll(() => statusOf(message)).toBeUndefined()
})

it('retries a failed message when the user asks, but not while the service demands a pause', async () => {
  order({ status: 409, body: { reason: 'push_failed' } })
  const message = await send('1')
  await expect.poll(() => statusOf(message)).toBe('failed')
  order({ status: 409, body: { reason: 'rate_limited', retryAfterMs: 300 } })
  await send('2')
  await expect.poll(() => phone.get(ChatCooldownService).remainingMs(coach.id, 'send')).toBeGreaterThan(0)
  const retry = async () => {
    const tried = await phone.get(RetryPrivateMessageUseCase).call(coach.id, { localId: message.id ?? 0 })
    return tried.ok ? tried.value.status : tried.failure.messageKey
  }
  expect(await retry()).toBe('errors.rate_limit')
  await expect.poll(retry).toBe('sending')
  expect(await retry()).toBe('errors.validation')
  await expect.poll(() => heard().toSorted()).toEqual(['1', '2'])
})

it('sends offline messages after a restart, in their order', async () => {
  const first = await send('0')
  await expect.poll(() => statusOf(first)).toBe('sentSuccess')
  phone.device.connectivity.setOnline(false)
  const messages = [await send('1'), await send('2'), await send('3')]
  phone = await phones.restart(phone)
  expect(await outcome(messages)).toEqual([['0'], ['sending', 'sending', 'sending']])
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  const all = ['sentSuccess', 'sentSuccess', 'sentSuccess']
  await expect.poll(() => outcome(messages)).toEqual([['0', '1', '2', '3'], all])
})

it('sends messages of a conversation while another conversation waits for an answer', async () => {
  order('silent')
  const unanswered = await send('1')
  const other = await send('2', { receiverId: athlete.id })
  await expect.poll(() => statusOf(other)).toBe('sentSuccess')
  expect(await statusOf(unanswered)).toBe('sentToServer')
})

it('sends a lost message again in its place, before more than a hundred newer ones', async () => {
  const messages = [await send('1')]
  await expect.poll(heard).toEqual(['1'])
  phone.device.connectivity.setOnline(false)
  for (let n = 2; n <= 120; n++) messages.push(await send(`${n}`))
  phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer: 'refused' })
  phone.device.connectivity.setOnline(true)
  await pass(5)
  const words = messages.map((_, index) => `${index + 1}`)
  await expect
    .poll(() => outcome(messages), { timeout: 50_000 })
    .toEqual([words, Array(120).fill('sentSuccess')])
})

it('asks for the status of lost messages by peer, so that one failed question does not affect the others', async () => {
  const { faults } = phones.services
  faults.order({ method: 'EVENT', path: 'send.success.message', answer: 'silent', times: 2 })
  faults.order({ method: 'PUSH', path: 'sync.pending.messages.request', answer: unsure })
  const messages = [await send('1'), await send('2', { receiverId: athlete.id })]
  await expect.poll(() => Promise.all(messages.map(statusOf))).toEqual(['sentToServer', 'sentToServer'])
  await pass(11)
  await expect
    .poll(async () => (await Promise.all(messages.map(statusOf))).toSorted())
    .toEqual(['sentSuccess', 'sentToServer'])
  await pass(10)
  await expect.poll(() => Promise.all(messages.map(statusOf))).toEqual(['sentSuccess', 'sentSuccess'])
})

it('keeps the order of messages, even if replies take longer to prepare', async () => {
  const first = await send('1')
  await expect.poll(() => statusOf(first)).toBe('sentSuccess')
  const { messageId } = (await phone.get(PrivateMessageRepository).findByLocalId(first.id ?? 0)) ?? {}
  const repository = phone.get(PrivateMessageRepository)
  const find = repository.getReplyTargets.bind(repository)
  vi.spyOn(repository, 'getReplyTargets').mockImplementation(async (...question) => {
    await new Promise((resolve) => setTimeout(resolve, 20))
    return find(...question)
  })
  const written = ['2', '3', '4', '5'].map((text, index) =>
    send(text, { replyToMessageId: index % 2 ? null : messageId }),
  )
  const stored = await Promise.all(written)
  await expect.poll(heard).toEqual(['1', '2', '3', '4', '5'])
  const ids = stored.map(({ id }) => id ?? 0)
  expect(ids).toEqual(ids.toSorted((a, b) => a - b))
})

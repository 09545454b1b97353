import { expect, it } from 'vitest'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { openedChats } from '@/composition/test/opened_chats'
import type { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
const { open, texts, find } = openedChats()

/** From now on, requests for the states of people meet this fault. */
const order = (fault: Partial<FaultOrder>) =>
  phones.services.faults.order({ method: 'POST', path: '/chat/api/users/state', times: 1_000, ...fault })

/** Returns for each text the milliseconds from the tap until it is marked as sent. */
async function timeToSend(chat: PrivateMessageCubit, words: readonly string[]): Promise<number[]> {
  const tappedAt = performance.now()
  const sentAt = new Map<string, number>()
  const watching = chat.stream.subscribe(({ messages }) => {
    for (const { payload, messageId } of messages) {
      if (messageId && !sentAt.has(payload.content)) sentAt.set(payload.content, performance.now())
    }
  })
  for (const word of words) void chat.send(word)
  await expect.poll(() => words.every((word) => sentAt.has(word)), { timeout: 30_000 }).toBe(true)
  watching.unsubscribe()
  return words.map((word) => Math.round((sentAt.get(word) ?? 0) - tappedAt))
}

it.each<[service: string, fault: Partial<FaultOrder>]>([
  ['fast', { times: 0 }],
  ['slow', { delay: 3_000 }],
  ['silent', { answer: 'silent' }],
  ['busy', { answer: { status: 429 } }],
  ['gone', { answer: 'refused' }],
])('sends texts at once while the service that knows the states of people is %s', async (_, fault) => {
  const { chat } = await open(await phones.take(coach), coach, friend)
  order(fault)
  const first = await timeToSend(chat, ['1', '2', '3', '4', '5'])
  const next = await timeToSend(chat, ['6'])
  expect(Math.max(...first)).toBeLessThan(2_900)
  expect(Math.max(...next)).toBeLessThan(1_300)
})

it.each<FaultOrder['answer']>(['refused', { status: 409, body: { reason: 'busy', retryAfterMs: 500 } }])(
  'sends a text that meets %o before the next one, which waits for news of its receiver',
  async (answer) => {
    const { chat } = await open(await phones.take(coach), coach, friend)
    const { faults, received, residents } = phones.services
    const read = () => residents.read.map(({ text }) => text)
    void chat.send('0')
    await expect.poll(read).toEqual(['0'])
    faults.order({ method: 'PUSH', path: 'send.message', answer, delay: 300 })
    void chat.send('1')
    await expect.poll(() => received.find('PUSH', 'send.message'), { interval: 10 }).toHaveLength(2)
    order({ answer: 'silent' })
    void chat.send('2')
    await expect.poll(read, { timeout: 15_000 }).toHaveLength(3)
    expect(read()).toEqual(['0', '1', '2'])
  },
)

it.each<[source: string, tell: (phone: ConnectedPhone, theirs: PrivateMessageCubit) => unknown]>([
  [
    'a late answer has come, while the text was still waiting',
    () => {
      order({ delay: 3_000 })
      const answer = { status: 409, body: { reason: 'busy', retryAfterMs: 10_000 } }
      phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer })
    },
  ],
  [
    'a page has asked for their state',
    async ({ get }) => {
      await get(PresenceCacheFactory).forAccount(coach.id).refresh([athlete.id])
      order({ answer: 'silent' })
    },
  ],
  [
    'they have written',
    async (_, theirs) => {
      order({ answer: 'silent' })
      await theirs.send('new phone')
      await expect.poll(() => find(theirs, 'new phone').status).toBe('seen')
    },
  ],
])('encrypts a text for the new key of its receiver once %s', async (_, tell) => {
  const phone = await phones.take(coach)
  await phones.take(athlete)
  const { chat } = await open(phone, coach, athlete)
  await timeToSend(chat, ['before'])
  const another = await phones.take(athlete)
  const reset = { action: 'reset', password: 'blue horse 7', lossConfirmed: true } as const
  await another.get(RecoverOrResetIdentityUseCase).call(athlete.id, reset)
  const { chat: theirs } = await open(another, athlete, coach)
  await tell(phone, theirs)
  void chat.send('now')
  await expect.poll(() => texts(theirs)).toContain('now')
})

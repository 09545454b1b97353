import { describe, expect, it, vi } from 'vitest'
import { ConversationHistorySync } from '@/application/chat/catching_up/conversation_history_sync'
import type { HistorySyncUpdate } from '@/application/chat/catching_up/history_update'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { EventGateService } from '@/application/socket/event_gate'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { AccountContext } from '@/core/context/account_context'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()

const gate = ({ get }: ConnectedPhone) => AccountContext.run(coach.id, () => get(EventGateService).getState())

async function goAway(phone: ConnectedPhone) {
  phone.device.connectivity.setOnline(false)
  await expect.poll(() => gate(phone)).toBe('closed')
}

async function comeBack(phone: ConnectedPhone) {
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => gate(phone)).toBe('open')
}

const find = (event: string) => phones.services.received.find('PUSH', event).length

const chats = ({ get }: ConnectedPhone) => get(ChatRepository).getChatsPageForUser(coach.id)

const busy = { status: 409, body: { reason: 'busy', retryAfterMs: 1000 } }

const countMessages = async ({ device }: ConnectedPhone) =>
  (await device.database.first<{ n: number }>('SELECT COUNT(*) AS n FROM private_messages'))?.n

const countUnconfirmed = async ({ device }: ConnectedPhone) =>
  (await device.database.first<{ n: number }>('SELECT COUNT(*) AS n FROM ordinary_delivery_ack'))?.n

it('fetches the newest chats first, then all 5,000 messages in 200 chats', { timeout: 300_000 }, async () => {
  const away = await phones.take()
  await goAway(away)
  const people = phones.services.residents.fillInbox(coach.id, { people: 200, messages: 5000 })
  const newest = people.toReversed().slice(0, 30)
  await comeBack(away)
  await expect.poll(async () => (await chats(away)).map(({ peerId }) => peerId)).toEqual(newest)
  const firstRequest = () => phones.services.received.find('PUSH', 'ordinary.delivery.request')[0]?.body
  await expect.poll(firstRequest).toMatchObject({ operation: 'page', peerUserId: newest[0] })

  await expect.poll(() => countMessages(away), { timeout: 200_000 }).toBe(5000)
  const isSettled = async () =>
    (await chats(away)).every(
      ({ hasPendingDelivery, historyRecoveryNeeded, unreadMessageCount }) =>
        !hasPendingDelivery && !historyRecoveryNeeded && unreadMessageCount === 25,
    )
  await expect.poll(isSettled, { timeout: 50_000 }).toBe(true)
  await expect.poll(() => countUnconfirmed(away), { timeout: 50_000 }).toBe(0)
  const asked = find('ordinary.delivery.request')
  await goAway(away)
  await comeBack(away)
  await vi.advanceTimersByTimeAsync(2_000)
  expect(find('ordinary.delivery.request')).toBe(asked)
})

it('fetches messages from far down the list, even if the service is busy', { timeout: 200_000 }, async () => {
  const away = await phones.take()
  await goAway(away)
  phones.services.residents.fillInbox(coach.id, { people: 101, messages: 101 })
  const path = 'inbox.reconcile.request'
  // The first hundred chats take four requests. The next three requests are refused.
  phones.services.faults.order({ method: 'PUSH', path, times: 4, delay: 0 })
  phones.services.faults.order({ method: 'PUSH', path, times: 3, answer: busy })
  await comeBack(away)
  await expect.poll(() => find(path), { timeout: 60_000 }).toBe(7)
  await vi.advanceTimersByTimeAsync(20_000)
  await expect.poll(() => countMessages(away), { timeout: 100_000 }).toBe(101)
})

it.each<[what: string, isFound: boolean, then: FaultOrder['answer']]>([
  ['returns the same page of again and again', true, undefined],
  ['does not answer about', true, 'silent'],
  ['never finishes', false, undefined],
])('fetches all other conversations if there is one that the service %s', async (_, isFound, then) => {
  const away = await phones.take()
  await goAway(away)
  const { faults, residents } = phones.services
  const [first, ...others] = residents.fillInbox(coach.id, { people: 3, messages: 3 })
  const place = { previewIncomplete: true, previewCursor: 'here', previewSnapshot: 'now' }
  const unfinished = { withId: first, conversationType: 1, ...place }
  const order = (conversations: object[], remainingPeers: unknown[], times = 1) => {
    const answer = { status: 200, body: { conversations, remainingPeers } }
    faults.order({ method: 'EVENT', path: 'inbox.reconcile.response', times, answer })
  }
  if (isFound) {
    order([unfinished], others)
    faults.order({ method: 'EVENT', path: 'inbox.reconcile.response', delay: 0 })
    if (then) faults.order({ method: 'EVENT', path: 'inbox.reconcile.response', times: 9, answer: then })
    else order([unfinished], [], 9)
  } else {
    order([], [first, ...others])
    order([], [first])
  }
  await comeBack(away)
  await expect.poll(() => countMessages(away)).toBeGreaterThanOrEqual(isFound ? 2 : 3)
})

const withMina = { accountId: coach.id, peerId: friend.id }

const say = (text: string) => phones.services.residents.say(coach.id, text)

const messages = ({ get }: ConnectedPhone) => get(PrivateMessageRepository).getMessages(withMina)

/** Returns the id of each message in the conversation, oldest first, and how often it was edited. */
const read = async (phone: ConnectedPhone) =>
  (await messages(phone)).toReversed().map(({ messageId, revision }) => [messageId, revision])

async function clear(phone: ConnectedPhone, forEveryone: boolean, removeConversation: boolean) {
  const params = { peerId: friend.id, forEveryone, removeConversation }
  await phone.get(DeleteChatUseCase).call(coach.id, params)
}

it('applies edits, deletions and clearings on the other device, whether it is online or comes back later', async () => {
  const { residents } = phones.services
  const [one, other] = [await phones.take(), await phones.take()]
  const onBoth = async (expected: unknown) => {
    for (const device of [one, other]) await expect.poll(() => read(device)).toEqual(expected)
  }
  const [first, second] = [say('1'), say('2')]
  await onBoth([
    [first, 0],
    [second, 0],
  ])
  residents.edit(coach.id, first, '1!')
  await onBoth([
    [first, 1],
    [second, 0],
  ])

  await goAway(other)
  residents.edit(coach.id, first, '1?')
  residents.delete(coach.id, second)
  const third = say('3')
  const watch = other.get(ConversationHistorySync).watch(withMina)
  await comeBack(other)
  await onBoth([
    [first, 2],
    [third, 0],
  ])

  // From here on, the conversation is not open.
  watch.close()
  await goAway(other)
  residents.delete(coach.id, third)
  await comeBack(other)
  await expect.poll(() => chats(other)).toMatchObject([{ lastMessageId: first }])

  await goAway(other)
  await clear(one, false, true)
  await expect.poll(() => chats(one)).toEqual([])
  await comeBack(other)
  await expect.poll(() => chats(other)).toEqual([])
  await onBoth([])
  const fourth = say('4')
  await onBoth([[fourth, 0]])
})

const questions = [
  'chat.mutate',
  'chat.mutations.request',
  'chat.conversation.changes.request',
  'inbox.reconcile.request',
  'ordinary.delivery.request',
  'sync.history.messages.request',
]
const answers = [
  'chat.mutation.result',
  'chat.mutations.response',
  'chat.conversation.changes.response',
  'inbox.reconcile.response',
  'ordinary.delivery.response',
  'sync.history.messages.response',
]

it.each<[FaultOrder['method'], readonly string[], FaultOrder['answer']]>([
  ['PUSH', questions, busy],
  ['PUSH', questions, { status: 409, body: { reason: 'internal_error', outcome: 'unknown' } }],
  ['PUSH', questions, 'silent'],
  ['PUSH', questions, 'refused'],
  ['PUSH', questions, 'lost'],
  ['EVENT', answers, 'silent'],
  ['EVENT', answers, 'refused'],
  ['EVENT', answers, 'nonsense'],
])(
  'is up to date in the end, even if the first %s of each of %j ends as %j',
  { timeout: 60_000 },
  async (method, paths, answer) => {
    const { residents, faults } = phones.services
    const away = await phones.take()
    const [cleared = ''] = residents.fillInbox(coach.id, { people: 1, messages: 3 })
    const [first, second] = [say('1'), say('2')]
    await expect.poll(() => countMessages(away)).toBe(5)
    const watch = away.get(ConversationHistorySync).watch(withMina)

    await goAway(away)
    residents.edit(coach.id, first, '1!')
    residents.delete(coach.id, second)
    const third = say('3')
    const params = { peerId: cleared, forEveryone: true, removeConversation: true }
    await away.get(DeleteChatUseCase).call(coach.id, params)
    for (const path of paths) faults.order({ method, path, answer })
    away.device.connectivity.setOnline(true)

    const state = async () => [await read(away), (await chats(away)).map(({ peerId }) => peerId)]
    const expected = JSON.stringify([
      [
        [first, 1],
        [third, 0],
      ],
      [friend.id],
    ])
    for (let second = 0; second < 180 && JSON.stringify(await state()) !== expected; second++) {
      await vi.advanceTimersByTimeAsync(1_000)
    }
    expect(JSON.stringify(await state())).toBe(expected)
    watch.close()
  },
)

it('sends no requests during the pause that the service demands, not even after a restart', async () => {
  let phone = await phones.take()
  const answer = { status: 409, body: { reason: 'rate_limited', retryAfterMs: 30_000 } }
  phones.services.faults.order({ method: 'PUSH', path: 'sync.history.messages.request', answer })
  phone.get(ConversationHistorySync).watch(withMina)
  await expect.poll(() => find('sync.history.messages.request')).toBe(1)
  // Enough time to store the pause that the service demands.
  await vi.advanceTimersByTimeAsync(1_000)
  const asked = () => questions.concat('sync.offline.messages.request').map(find)
  const before = asked()
  phone = await phones.restart(phone)
  await expect.poll(() => gate(phone)).toBe('syncing')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked()).toEqual(before)
  await vi.advanceTimersByTimeAsync(10_000)
  await expect.poll(() => gate(phone)).toBe('open')
})

describe('the history of an open conversation', () => {
  const open = (device: ConnectedPhone) => device.get(ConversationHistorySync).watch(withMina)

  async function sayMuch(count: number) {
    const ids = Array.from({ length: count }, (_, n) => say(String(n)))
    return { first: ids[0], last: ids.at(-1) }
  }

  it('is loaded with the newest messages first, and further back as the user reads', async () => {
    const old = await phones.take()
    const { last } = await sayMuch(70)
    const delivered = { deliveredThroughMessageId: last, hasPendingDelivery: false }
    await expect.poll(() => chats(old)).toMatchObject([delivered])
    const newcomer = await phones.take()
    const watch = open(newcomer)
    await watch.request({ kind: 'catchup' })
    expect(await countMessages(newcomer)).toBe(30)
    const older = async () => {
      const before = (await read(newcomer))[0]?.[0]
      return watch.request({ kind: 'older', before: typeof before === 'string' ? before : null })
    }
    for (const count of [60, 70]) {
      expect(await older()).toBe(true)
      await expect.poll(() => countMessages(newcomer)).toBe(count)
      await expect.poll(() => watch.active).toBeNull()
    }
    expect(await older()).toBe(false)
  })

  it('can be read further back even if the service rejects the continuation token', async () => {
    await phones.take()
    await sayMuch(70)
    const newcomer = await phones.take()
    const watch = open(newcomer)
    await watch.request({ kind: 'catchup' })
    const { faults } = phones.services
    const named = { status: 200, body: { continuationToken: 'here' } }
    const forgotten = { status: 409, body: { reason: 'invalid_continuation' } }
    faults.order({ method: 'EVENT', path: 'sync.history.messages.response', answer: named })
    for (const count of [60, 70]) {
      await watch.request({ kind: 'older', before: (await messages(newcomer)).at(-1)?.messageId ?? null })
      await expect.poll(() => countMessages(newcomer)).toBe(count)
      await expect.poll(() => watch.active).toBeNull()
      faults.order({ method: 'PUSH', path: 'sync.history.messages.request', answer: forgotten })
    }
  })

  it('has the messages that the user wrote on another phone, among the older and newer ones', async () => {
    const [one, other] = [await phones.take(), await phones.take()]
    const newestOwn = async (phone: ConnectedPhone) =>
      (await messages(phone)).find(({ senderId }) => senderId === coach.id)?.messageId
    const write = async () => {
      const payload = { ...plainPayload('Mine'), encryptionType: 'e2ee' } as const
      const message = { receiverId: friend.id, payload, type: 'text' } as const
      await one.get(SendPrivateMessageUseCase).call(coach.id, message)
      await expect.poll(() => newestOwn(one)).toBeTruthy()
      return newestOwn(one)
    }

    await goAway(other)
    const first = await write()
    await sayMuch(12)
    await comeBack(other)
    await expect.poll(() => countMessages(other)).toBeGreaterThanOrEqual(12)
    open(other)
    await expect.poll(() => newestOwn(other)).toBe(first)

    await goAway(other)
    await sayMuch(250)
    const second = await write()
    await comeBack(other)
    await expect.poll(() => newestOwn(other)).toBe(second)
  })

  it('has all missed messages, even if a new message arrived before they were fetched', async () => {
    const away = await phones.take()
    await goAway(away)
    await sayMuch(150)
    await comeBack(away)
    await expect.poll(() => countMessages(away)).toBe(100)
    say('now')
    await expect.poll(() => countMessages(away)).toBe(101)
    open(away)
    await expect.poll(() => countMessages(away)).toBe(151)
  })

  it('can jump to the newest message, which marks all missed ones as seen', async () => {
    const away = await phones.take()
    await goAway(away)
    const { first, last } = await sayMuch(150)
    await comeBack(away)
    await expect.poll(() => countMessages(away)).toBe(100)
    const watch = open(away)
    await expect.poll(() => watch.request({ kind: 'jump' })).toBe(true)
    await expect.poll(async () => (await read(away)).at(-1)).toEqual([last, 0])
    const seen = () => phones.services.received.find('PUSH', 'seen.range').map(({ body }) => body)
    const range = { peerUserId: friend.id, fromMessageId: first, toMessageId: last }
    await expect.poll(seen).toContainEqual(range)
  })

  it('can jump to the newest message while a check for newer ones finds nothing', async () => {
    const phone = await phones.take()
    say('1')
    const watch = open(phone)
    await expect.poll(() => watch.request({ kind: 'newer' }, { force: true })).toBe(true)
    await expect.poll(() => watch.active).toBeNull()
    const requests = [watch.request({ kind: 'newer' }), watch.request({ kind: 'jump' })]
    expect(await Promise.all(requests)).toEqual([false, true])
  })

  it('is not loaded while the peer blocks the account, and says so', async () => {
    const blocked = await phones.take()
    say('1')
    phones.services.residents.block(coach.id, true)
    const watch = open(blocked)
    const updates: HistorySyncUpdate[] = []
    watch.updates.subscribe((update) => updates.push(update))
    await watch.request({ kind: 'newer' }, { force: true })
    await expect.poll(() => updates.at(-1)).toMatchObject({ active: false, failed: true, stillBlocked: true })
  })
})

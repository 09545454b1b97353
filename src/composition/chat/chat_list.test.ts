import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { ChatPresenceService } from '@/application/presence/chat_presence_service'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import { argon2idJob } from '@/infrastructure/keys/crypto/argon2id_job'
import { openEnvelopesJob } from '@/infrastructure/keys/crypto/open_envelopes_job'
import { inlineWorker } from '@/platform/workers/inline_worker'
import type { ChatCubit } from '@/presentation/features/chat/chats/chat_cubit'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { createChatCubit } from './chat_holders'
import { createPrivateMessageCubit } from './private_message_holders'

const phones = connectedPhones()
const lists: ChatCubit[] = []

beforeEach(() => {
  vi.stubGlobal('Worker', function openInline() {
    return inlineWorker([openEnvelopesJob, argon2idJob])
  })
})

afterEach(() => {
  for (const list of lists.splice(0)) list.close()
})

function open({ get }: ConnectedPhone): ChatCubit {
  const list = createChatCubit(get, coach.id)
  lists.push(list)
  return list
}

const texts = ({ state }: ChatCubit) => state.chats.map(({ preview }) => preview?.text)
const waiting = (list: ChatCubit) => expect.poll(() => texts(list))

it('shows the last message of each chat, the newest first, even after a restart without a network', async () => {
  const phone = await phones.take()
  const { residents } = phones.services
  const list = open(phone)
  await expect.poll(() => list.state).toMatchObject({ status: 'success', chats: [] })

  const [sara = ''] = residents.fillInbox(coach.id, { people: 1, messages: 2 })
  const id = residents.say(coach.id, 'later')
  await waiting(list).toEqual(['later', expect.any(String)])
  expect(list.state.chats.map(({ unreadMessageCount }) => unreadMessageCount)).toEqual([1, 2])
  residents.edit(coach.id, id, 'tomorrow')
  residents.say(coach.id, 'now', { from: sara })
  await waiting(list).toEqual(['now', 'tomorrow'])

  void list.markAsRead(sara)
  await expect.poll(() => list.state.chats[0]?.unreadMessageCount).toBe(0)
  const before = list.state.chats[1]
  residents.say(coach.id, 'well?', { from: sara })
  await waiting(list).toEqual(['well?', 'tomorrow'])
  expect(list.state.chats[1]).toBe(before)

  phone.device.connectivity.setOnline(false)
  await waiting(open(await phones.restart(phone))).toEqual(['well?', 'tomorrow'])
})

it.each([
  ['deleted', true],
  ['cleared', false],
])('shows a chat as %s at once when offline, and restores it if this is refused', async (_, isDeleted) => {
  let phone = await phones.take()
  const { faults, residents } = phones.services
  residents.say(coach.id, 'hello')
  await waiting(open(phone)).toEqual(['hello'])
  phone.device.connectivity.setOnline(false)
  await open(phone).delete(friend.id, { forEveryone: true, removeConversation: isDeleted })

  phone = await phones.restart(phone)
  const list = open(phone)
  const said: unknown[] = []
  list.effects.subscribe((effect) => said.push(effect))
  await expect.poll(() => list.state.status).toBe('success')
  expect(list.state).toMatchObject({
    chats: isDeleted ? [] : [{ peerId: friend.id }],
    busyPeerIds: new Set(),
  })
  const answer = { status: 409, body: { reason: 'push_failed' } }
  faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  phone.device.connectivity.setOnline(true)
  await waiting(list).toEqual(['hello'])
  expect(said).toEqual([{ messageKey: 'chat.error.change_failed' }])
  await list.delete(friend.id, { forEveryone: true, removeConversation: isDeleted })
  await expect.poll(() => residents.sees(coach.id)).toEqual([])
})

it('lets the user decide about a deleted conversation if new messages came before the server knew of the deletion', async () => {
  const phone = await phones.take()
  const { residents } = phones.services
  residents.say(coach.id, 'hello')
  const list = open(phone)
  await waiting(list).toEqual(['hello'])
  phone.device.connectivity.setOnline(false)
  const remove = () => list.delete(friend.id, { forEveryone: true, removeConversation: true })
  await remove()
  residents.say(coach.id, 'news')
  phone.device.connectivity.setOnline(true)
  await waiting(list).toEqual(['news'])
  await expect.poll(() => [...list.state.undecidedPeerIds]).toEqual([friend.id])
  await remove()
  await expect.poll(() => residents.sees(coach.id)).toEqual([])
  expect(list.state).toMatchObject({ chats: [], undecidedPeerIds: new Set() })
})

it('loads more chats while the user scrolls, the stored ones first and then those on the server', async () => {
  const phone = await phones.take()
  const people = phones.services.residents.fillInbox(coach.id, { people: 100, messages: 100 })
  const list = open(phone)
  await expect
    .poll(
      () => {
        void list.loadMore()
        return list.state.chats.map(({ peerId }) => peerId)
      },
      { timeout: 30_000 },
    )
    .toEqual(people.reverse())
  expect(list.state.hasMore).toBe(false)
})

it('reads on from the server in a list that is opened after the inbox has come', async () => {
  const count = async ({ device }: ConnectedPhone, table: string) =>
    (await device.database.all(`SELECT 1 FROM ${table}`)).length
  const before = await phones.take()
  phones.services.residents.fillInbox(coach.id, { people: 101, messages: 101 })
  // Otherwise the new phone would fetch the whole list for the messages that still wait.
  const received = async () => [
    await count(before, 'private_messages'),
    await count(before, 'ordinary_delivery_ack'),
  ]
  await expect.poll(received, { timeout: 30_000 }).toEqual([101, 0])
  const phone = await phones.take()
  await expect.poll(() => count(phone, 'chats')).toBe(100)
  const list = open(phone)
  await expect
    .poll(
      () => {
        if (list.state.hasMore) void list.loadMore()
        return list.state.chats.length
      },
      { timeout: 30_000 },
    )
    .toBe(101)
})

it('skips chats that came in the meantime when it loads more, so that one call reaches the end', async () => {
  const phone = await phones.take()
  const { residents } = phones.services
  residents.fillInbox(coach.id, { people: 30, messages: 30 })
  const isShown = (list: ChatCubit, count: number) =>
    expect.poll(() => list.state.chats.length, { timeout: 30_000 }).toBe(count)
  await isShown(open(phone), 30)
  const list = open(await phones.restart(phone))
  await isShown(list, 30)
  residents.fillInbox(coach.id, { people: 100, messages: 100 })
  await isShown(list, 130)
  await list.loadMore()
  expect(list.state.hasMore).toBe(false)
})

it('does not bring back a deleted conversation with a page that was read before the deletion', async () => {
  const phone = await phones.take()
  phones.services.residents.say(coach.id, 'hello')
  await waiting(open(phone)).toEqual(['hello'])

  const chats = phone.get(ChatRepository)
  const read = chats.getChatsPageForUser.bind(chats)
  const answers: (() => void)[] = []
  vi.spyOn(chats, 'getChatsPageForUser').mockImplementation(async (accountId) => {
    const page = await read(accountId)
    await new Promise<void>((answer) => answers.push(answer))
    return page
  })
  const late = open(phone)
  await expect.poll(() => answers).toHaveLength(1)
  void late.delete(friend.id, { forEveryone: false, removeConversation: true })
  await expect.poll(() => phones.services.received.find('PUSH', 'chat.mutate')).toHaveLength(1)
  await expect.poll(() => lists[0]?.state.chats).toEqual([])
  answers[0]?.()
  await expect.poll(() => late.state.status).toBe('success')
  expect(late.state.chats).toEqual([])
})

it('says why a text was refused, but not above another chat', async () => {
  const phone = await phones.take()
  const said: unknown[] = []
  open(phone).effects.subscribe((effect) => said.push(effect))
  const answer = { status: 409, body: { reason: 'subscription_required' } }
  const sendRefused = async (text: string) => {
    phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer })
    const payload = { ...plainPayload(text), encryptionType: 'e2ee' } as const
    const message = { receiverId: friend.id, payload, type: 'text' } as const
    await phone.get(SendPrivateMessageUseCase).call(coach.id, message)
    await expect.poll(() => phone.device.database.all('SELECT 1 FROM private_messages')).toEqual([])
  }
  await sendRefused('hello')
  const refusal = { messageKey: 'chat.error.subscription_required' }
  await expect.poll(() => said).toEqual([refusal])
  phone.get(ChatPresenceService).enterChat(athlete.id)
  await sendRefused('hello?')
  await vi.advanceTimersByTimeAsync(1_000)
  expect(said).toEqual([refusal])
})

it('says that a message could not be deleted if its chat is closed by then, even above another chat', async () => {
  const phone = await phones.take()
  const said: unknown[] = []
  open(phone).effects.subscribe((effect) => said.push(effect))
  phones.services.residents.say(coach.id, 'hello')
  const chat = createPrivateMessageCubit(phone.get, { accountId: coach.id, peerId: friend.id })
  await expect.poll(() => chat.state.messages).toHaveLength(1)
  const answer = { status: 409, body: { reason: 'forbidden' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', delay: 100, answer })
  const [message] = chat.state.messages
  if (message) chat.perform('delete', message, true)
  chat.close()
  phone.get(ChatPresenceService).enterChat(athlete.id)
  await expect.poll(() => said).toEqual([{ messageKey: 'chat.error.change_failed' }])
})

it('leaves it to an open chat to say that it could not be cleared, even below another chat', async () => {
  const phone = await phones.take()
  phones.services.residents.say(coach.id, 'hello')
  const list = open(phone)
  await waiting(list).toEqual(['hello'])
  const chat = createPrivateMessageCubit(phone.get, { accountId: coach.id, peerId: friend.id })
  phone.get(ChatPresenceService).enterChat(athlete.id)
  const said: string[] = []
  list.effects.subscribe(() => said.push('list'))
  chat.effects.subscribe(({ name }) => name === 'notice' && said.push('chat'))
  const clear = () => {
    const answer = { status: 409, body: { reason: 'forbidden' } }
    phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
    return list.delete(friend.id, { forEveryone: true, removeConversation: false })
  }
  await clear()
  await expect.poll(() => said).toEqual(['chat'])
  chat.close()
  await clear()
  await expect.poll(() => said).toEqual(['chat', 'list'])
})

it('decrypts the last message as soon as the key for it can be fetched', async () => {
  const list = open(await phones.take())
  const path = '/security/api/v1/UserIdentity/PublicKey/*'
  phones.services.faults.order({ method: 'GET', path, answer: { status: 503 }, times: 1_000 })
  phones.services.residents.say(coach.id, 'hello')
  await expect.poll(() => list.state.chats[0]?.preview?.status).toBe('failed')
  await vi.advanceTimersByTimeAsync(30_000)
  phones.services.faults.clear()
  await vi.advanceTimersByTimeAsync(60_000)
  await waiting(list).toEqual(['hello'])
})

it('decrypts the last message as soon as this phone has the key that was created on another phone', async () => {
  const [phone, other] = [await phones.take(), await phones.take()]
  const changeKey = ({ get }: ConnectedPhone, action: IdentityRecoveryAction) =>
    get(RecoverOrResetIdentityUseCase).call(coach.id, {
      action,
      password: 'green horse 8',
      lossConfirmed: true,
    })
  const list = open(phone)
  expect(await changeKey(other, 'reset')).toMatchObject({ ok: true })
  phones.services.residents.say(coach.id, 'hello')
  await expect.poll(() => list.state.chats[0]?.preview?.status).toBe('keyMismatch')
  expect(await changeKey(phone, 'recover')).toMatchObject({ ok: true })
  await waiting(list).toEqual(['hello'])
})

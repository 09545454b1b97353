import { expect, it, vi } from 'vitest'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { type ConnectedPhone, connectedPhones, gateOf } from '@/composition/test/connected_phones'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { IncomingMessageRepository } from '@/domain/chat/messages/incoming_message_repository'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { messageId as sampleId } from '@/domain/test/sample_ids'
import { DatabaseError } from '@/platform/database/database_error'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
const withMina = { accountId: coach.id, peerId: friend.id }

const messagesOn = ({ get }: ConnectedPhone, conversation: Conversation = withMina) =>
  get(PrivateMessageRepository).getMessages(conversation)

const statuses = async (phone: ConnectedPhone, conversation?: Conversation) =>
  (await messagesOn(phone, conversation)).map(({ status }) => status)

/** Returns the decrypted texts, oldest first; null for a message that cannot be decrypted. */
async function read(phone: ConnectedPhone, conversation?: Conversation) {
  const messages = await messagesOn(phone, conversation)
  const opened = await phone.get(DecryptMessageListUseCase).call(messages.toReversed())
  return opened.map(({ status, message }) => (status === 'success' ? message.payload.content : null))
}

const chat = ({ get }: ConnectedPhone, conversation: Conversation = withMina) =>
  get(ChatRepository).getChatByPeerId(conversation)

const say = (text: string, ttlSeconds?: number) =>
  phones.services.residents.say(coach.id, text, { ttlSeconds })

async function write(
  { get }: ConnectedPhone,
  text: string,
  { ttlSeconds, accountId, peerId }: Conversation & { ttlSeconds?: number } = withMina,
) {
  const payload = { ...plainPayload(text, ttlSeconds), encryptionType: 'e2ee' } as const
  const params = { receiverId: peerId, payload, type: 'text' } as const
  expect(await get(SendPrivateMessageUseCase).call(accountId, params)).toMatchObject({ ok: true })
}

async function see(phone: ConnectedPhone, { accountId, peerId }: Conversation = withMina) {
  const [newest] = await messagesOn(phone, { accountId, peerId })
  const params = { senderId: peerId, messageId: newest?.messageId ?? '' }
  const seen = await phone.get(SendPrivateMessageSeenUseCase).call(accountId, params)
  expect(seen).toMatchObject({ ok: true })
}

async function goAway(phone: ConnectedPhone) {
  phone.device.connectivity.setOnline(false)
  await expect.poll(() => gateOf(phone)).toBe('closed')
}

function comeBack({ device }: ConnectedPhone) {
  device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
}

it('receives new messages, and those that were sent while it was offline', async () => {
  const phone = await phones.take()
  say('1')
  await expect.poll(() => read(phone)).toEqual(['1'])
  await goAway(phone)
  say('2', 30)
  say('3', 30)
  comeBack(phone)
  await expect.poll(() => read(phone)).toEqual(['1', '2', '3'])
})

it('tells the user when the disk has no room for new messages, and receives them once there is room', async () => {
  const phone = await phones.take()
  const full = new DatabaseError('no_space', 'full')
  const messages = phone.get(IncomingMessageRepository)
  const now = vi.spyOn(messages, 'persistIncoming').mockRejectedValueOnce(full)
  vi.spyOn(messages, 'persistDeliveryPage').mockRejectedValueOnce(full)
  phone.device.lifecycle.setVisible(false)
  say('1')
  await expect.poll(() => now.mock.calls.length).toBe(1)
  // Removes a notice that was shown while the application was hidden. The user would not have seen it.
  SnackBarHelper.dismiss()
  phone.device.lifecycle.setVisible(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => SnackBarHelper.slot.current$.value?.message).toContain('کمی جا باز کنید')
  vi.advanceTimersByTime(5_000)
  await expect.poll(() => read(phone)).toEqual(['1'])
})

it('receives missed messages, even if another one arrives while it is catching up', async () => {
  const phone = await phones.take()
  await goAway(phone)
  say('1')
  say('2')
  phones.services.faults.order({ method: 'EVENT', path: 'sync.offline.messages.completed', delay: 700 })
  comeBack(phone)
  await expect.poll(() => gateOf(phone)).toBe('syncing')
  say('3')
  await expect.poll(() => read(phone)).toEqual(['1', '2', '3'])
  await expect.poll(() => chat(phone)).toMatchObject({ unreadMessageCount: 3 })
})

/** Returns what the user sees of the conversation: the senders and states of its messages, and its row in the list. */
async function picture(phone: ConnectedPhone) {
  const { lastMessageId, lastMessageStatus, unreadMessageCount } = (await chat(phone)) ?? {}
  const messages = await messagesOn(phone)
  return [
    ...messages.map(({ messageId, senderId, status }) => ({ messageId, senderId, status })),
    { lastMessageId, lastMessageStatus, unreadMessageCount },
  ]
}

it('shows the same on two devices of one account', async () => {
  const [phone, tablet] = [await phones.take(), await phones.take()]
  say('سلام')
  await expect.poll(() => chat(tablet)).toMatchObject({ unreadMessageCount: 1 })
  await expect.poll(() => read(phone)).toEqual(['سلام'])
  await see(phone)
  await write(phone, 'خوبم')
  // The friend answers once she has seen the message.
  await expect.poll(() => statuses(phone)).toEqual(['sentSuccess', 'seen', 'seen'])
  await expect.poll(() => picture(tablet)).toEqual(await picture(phone))
})

it('keeps two accounts on one device apart', async () => {
  const phone = await phones.take()
  await phones.signIn(phone, athlete)
  const ofCoach = { accountId: coach.id, peerId: athlete.id }
  const ofAthlete = { accountId: athlete.id, peerId: coach.id }
  await write(phone, 'سلام', ofCoach)
  await expect.poll(() => read(phone, ofAthlete)).toEqual(['سلام'])
  expect(await chat(phone, ofCoach)).toMatchObject({ unreadMessageCount: 0 })
  expect(await chat(phone, ofAthlete)).toMatchObject({ unreadMessageCount: 1 })
  await see(phone, ofAthlete)
  await expect.poll(() => statuses(phone, ofCoach)).toEqual(['seen'])
})

it('receives messages in spite of damaged and misdirected ones before them', async () => {
  const phone = await phones.take()
  const message = {
    messageId: sampleId(1),
    senderUserId: friend.id,
    receiverUserId: coach.id,
    type: 'text',
    value: '{"content"',
    dateTime: 1,
  }
  const wrong = [
    { ...message, messageId: 'none' },
    { ...message, receiverUserId: athlete.id },
    { ...message, senderUserId: coach.id },
    { ...message, dateTime: 'soon' },
  ]
  const copy = { ...message, senderUserId: athlete.id }
  for (const one of [...wrong, message, copy]) phones.services.send(coach.id, 'receive.message', one)
  say('سلام')
  await expect.poll(() => read(phone)).toEqual([null, 'سلام'])
})

it.each([undefined, 60])('a message can be seen before it is confirmed (timer: %s)', async (ttlSeconds) => {
  const phone = await phones.take()
  phones.services.faults.order({ method: 'EVENT', path: 'send.success.message', delay: 1_000 })
  await write(phone, 'سلام', { ...withMina, ttlSeconds })
  const own = async () => (await messagesOn(phone)).find(({ senderId }) => senderId === coach.id)
  await expect.poll(own).toMatchObject({ status: 'seen' })
  expect((await own())?.expiresAt ?? Number.POSITIVE_INFINITY).toBeGreaterThan(Date.now() + 50_000)
})

it.each<[FaultOrder['method'], string, FaultOrder['answer']]>([
  ['PUSH', 'sync.offline.messages.request', 'refused'],
  ['PUSH', 'sync.offline.messages.request', 'lost'],
  ['PUSH', 'sync.offline.messages.request', 'silent'],
  ['PUSH', 'sync.offline.messages.request', { status: 409, body: { reason: 'busy', retryAfterMs: 500 } }],
  ['EVENT', 'sync.offline.messages.chunk', 'refused'],
  ['EVENT', 'sync.offline.messages.completed', 'silent'],
  ['EVENT', 'sync.offline.messages.completed', 'nonsense'],
])('catches up in the end, even if the first %s %s ends as %o', async (method, path, answer) => {
  const phone = await phones.take()
  await goAway(phone)
  say('1', 30)
  say('2', 30)
  phones.services.faults.order({ method, path, answer })
  comeBack(phone)
  while (gateOf(phone) !== 'open') await vi.advanceTimersByTimeAsync(500)
  await expect.poll(() => read(phone)).toEqual(['1', '2'])
})

it('fetches a missed message again if it could not be stored', async () => {
  const phone = await phones.take()
  await goAway(phone)
  say('1', 30)
  const incoming = phone.get(IncomingMessageRepository)
  vi.spyOn(incoming, 'persistIncoming').mockRejectedValueOnce(new Error('The disk is busy'))
  comeBack(phone)
  await expect.poll(() => read(phone)).toEqual(['1'])
})

it('stops waiting for a missed message that was deleted before it was fetched', async () => {
  const phone = await phones.take()
  await goAway(phone)
  const id = say('1')
  phones.services.faults.order({ method: 'PUSH', path: 'ordinary.delivery.request', answer: 'silent' })
  comeBack(phone)
  await expect.poll(() => chat(phone)).toMatchObject({ lastMessageId: id })
  phones.services.residents.delete(coach.id, id)
  await expect.poll(() => chat(phone)).toMatchObject({ lastMessageId: null, hasPendingDelivery: false })
})

it('fetches a new message again if it could not be stored when it arrived', async () => {
  const phone = await phones.take()
  const deliveredThroughMessageId = say('0')
  await expect.poll(() => chat(phone)).toMatchObject({ deliveredThroughMessageId })
  const incoming = phone.get(IncomingMessageRepository)
  vi.spyOn(incoming, 'persistIncoming').mockRejectedValueOnce(new Error('The disk is full'))
  say('1')
  await expect.poll(() => incoming.persistIncoming).toHaveBeenCalled()
  say('2')
  await expect.poll(() => read(phone)).toEqual(['0', '1', '2'])
  await expect.poll(() => chat(phone)).toMatchObject({ unreadMessageCount: 3, hasPendingDelivery: false })
})

it('keeps the order of events that arrive while it is catching up', async () => {
  const phone = await phones.take()
  await goAway(phone)
  phones.services.faults.order({ method: 'EVENT', path: 'sync.offline.messages.completed', delay: 700 })
  comeBack(phone)
  await expect.poll(() => gateOf(phone)).toBe('syncing')
  const id = say('سلام')
  const range = { senderUserId: friend.id, receiverUserId: coach.id, fromMessageId: id, toMessageId: id }
  phones.services.send(coach.id, 'seen.range', { forUserId: coach.id, ...range, seenDateTime: Date.now() })
  expect(await statuses(phone)).toEqual([])
  await expect.poll(() => statuses(phone)).toEqual(['seen'])
})

it('deletes timed messages when their time is over, both received and sent ones', async () => {
  const phone = await phones.take()
  const timed = () =>
    phone.device.database.all('SELECT 1 FROM private_messages WHERE ttl_seconds IS NOT NULL')
  say('1', 1)
  await expect.poll(() => read(phone)).toEqual(['1'])
  await see(phone)
  await write(phone, '2', { ...withMina, ttlSeconds: 1 })
  // Only the friend's answer is left.
  await expect.poll(async () => [await timed(), await statuses(phone)]).toEqual([[], ['sentSuccess']])
})

import { expect, it, vi } from 'vitest'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { openedChats } from '@/composition/test/opened_chats'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
const { open, texts, find } = openedChats()

it('loads a long conversation page by page, and opens quoted messages far back in it', async () => {
  const phone = await phones.take(coach)
  const { residents } = phones.services
  const [peerId = ''] = residents.fillInbox(coach.id, { people: 1, messages: 200 })
  const stored = () =>
    phone.device.database.all<{ id: string }>('SELECT message_id AS id FROM private_messages')
  await expect.poll(async () => (await stored()).length).toBe(200)
  const { chat, said } = await open(phone, coach, { id: peerId })
  expect(chat.state.messages).toHaveLength(30)
  const first = (await stored()).map(({ id }) => id).toSorted(MessagePosition.compare)[3]
  residents.say(coach.id, 'Do you remember?', { from: peerId, replyTo: first })
  await expect.poll(() => texts(chat)[0]).toBe('Do you remember?')
  chat.openReplyTarget(find(chat, 'Do you remember?'))
  await expect.poll(() => said).toEqual([{ name: 'showMessage', localId: expect.any(Number), as: 'quoted' }])
  const shown = chat.state.messages.map(({ messageId }) => messageId ?? '')
  expect(shown).toEqual(shown.toSorted(MessagePosition.compare).reverse())
  chat.loadOlder()
  await expect.poll(() => chat.state.olderHistory).toBe('complete')
  expect(chat.state.messages).toHaveLength(201)
})

it('a quote leads to a message that is here, even if the service is silent about those above it', async () => {
  await phones.take(coach)
  const { faults, residents } = phones.services
  for (let n = 1; n <= 70; n++) residents.say(coach.id, `${n}`)
  const { chat, said } = await open(await phones.take(coach), coach, friend)
  const quoted = chat.state.messages[20]
  const reply = residents.say(coach.id, 'yes', { replyTo: quoted?.messageId ?? '' })
  await expect.poll(() => chat.state.messages[0]?.messageId).toBe(reply)
  const path = 'sync.history.messages.request'
  faults.order({ method: 'PUSH', path, answer: 'silent', times: 100 })
  const [newest] = chat.state.messages
  if (newest) chat.openReplyTarget(newest)
  await expect
    .poll(() => said, { timeout: 3_000 })
    .toEqual([{ name: 'showMessage', localId: quoted?.localId, as: 'quoted' }])
})

it('continues to load older messages after the service has failed once', async () => {
  await phones.take(coach)
  for (let n = 1; n <= 300; n++) phones.services.residents.say(coach.id, `${n}`)
  const { chat } = await open(await phones.take(coach), coach, friend)
  const path = 'sync.history.messages.request'
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path, answer })
  const readBack = () => {
    if (chat.state.olderHistory === 'more') chat.loadOlder()
    return chat.state.messages.length
  }
  await expect.poll(readBack).toBe(300)
})

/** Returns a phone that missed many messages, and has fetched 100 of them so far. The chat is not open yet. */
async function missMuch(count: number): Promise<ConnectedPhone> {
  const phone = await phones.take(coach)
  phone.device.connectivity.setOnline(false)
  for (let n = 1; n <= count; n++) phones.services.residents.say(coach.id, `${n}`)
  phone.device.connectivity.setOnline(true)
  const again = await phones.restart(phone)
  const waiting = () => again.device.database.all('SELECT id FROM private_messages')
  await expect.poll(async () => (await waiting()).length).toBe(100)
  return again
}

/** Opens the chat on a screen that shows ten messages at once. */
const openOnScreen = (phone: ConnectedPhone) => open(phone, coach, friend, { room: 10 })

it.each([150, 3_000])(
  'a chat with %i unread messages opens at the newest, can show the first unread one, and is read after a reply',
  { timeout: 60_000 },
  async (count) => {
    const { chat, said, newest } = await openOnScreen(await missMuch(count))
    expect(new Set(newest)).toEqual(new Set([`${count}`]))
    await expect.poll(() => chat.state.unreadCount).toBe(100)
    chat.showFirstUnread()
    await expect
      .poll(() => said, { timeout: 40_000 })
      .toMatchObject([{ name: 'showMessage', as: 'firstUnread' }])
    expect(said).toMatchObject([{ localId: find(chat, '1').localId }])
    expect(texts(chat)).toEqual(Array.from({ length: count }, (_, index) => `${count - index}`))
    expect(chat.state.newerHistory).toBe('idle')
    await expect.poll(() => find(chat, `${count}`).seenAt).not.toBeNull()
    chat.send('ok')
    await expect.poll(() => [chat.state.unreadCount, find(chat, '1').seenAt === null]).toEqual([0, false])
  },
)

it('counts only new messages as unread after many missed ones were marked as read', async () => {
  const phone = await missMuch(300)
  await phone.get(ChatRepository).markAsRead({ accountId: coach.id, peerId: friend.id })
  phone.device.connectivity.setOnline(false)
  for (const text of ['new', 'newer']) phones.services.residents.say(coach.id, text)
  phone.device.connectivity.setOnline(true)
  const { device } = await phones.restart(phone)
  const unread = () => device.database.first('SELECT unread_message_count AS unread FROM chats')
  await expect.poll(unread).toEqual({ unread: 2 })
})

it('jumping to the newest message marks all unread ones as read', async () => {
  const { chat } = await openOnScreen(await missMuch(250))
  await expect.poll(() => chat.state.unreadCount).toBe(100)
  chat.jumpToLatest()
  await expect.poll(() => [chat.state.unreadCount, chat.state.newerHistory]).toEqual([0, 'idle'])
})

it('messages that were read on another phone are no longer unread here, however far back they are', async () => {
  const phone = await phones.take(coach)
  const another = await phones.take(coach)
  for (let n = 1; n <= 90; n++) phones.services.residents.say(coach.id, `${n}`)
  const { chat } = await open(phone, coach, friend)
  await expect.poll(() => chat.state.unreadCount).toBe(60)
  const { chat: elsewhere } = await openOnScreen(another)
  elsewhere.jumpToLatest()
  await expect.poll(() => elsewhere.state.unreadCount).toBe(0)
  await expect.poll(() => chat.state.unreadCount).toBe(0)
})

it('a chat opens where the user left it, even many pages back and after a restart', async () => {
  let phone = await phones.take(coach)
  for (let n = 1; n <= 100; n++) phones.services.residents.say(coach.id, `${n}`)
  const { chat } = await open(phone, coach, friend)
  await expect.poll(() => texts(chat)[0]).toBe('100')
  while (chat.state.olderHistory !== 'complete') {
    chat.loadOlder()
    await new Promise((resolve) => setTimeout(resolve, 10))
  }
  const place = { localId: find(chat, '7').localId, hidden: 12 }
  chat.keepPlace(place)
  await expect
    .poll(() => phone.get(UserSettingRepository).getByKeyPrefix('chat.scroll'))
    .toMatchObject({
      value: [{ value: expect.any(String) }],
    })
  phone = await phones.restart(phone)
  const { chat: again } = await open(phone, coach, friend)
  expect(again.state.openedAt).toEqual(place)
  expect(texts(again)).toContain('7')

  // A chat that is opened from a notification begins at the newest message instead.
  const { chat: news } = await open(phone, coach, friend, { isAtNewest: true })
  expect(news.state.openedAt).toBeNull()
})

it('loads the newest messages first after a long absence, and leaves no gap before them', async () => {
  const phone = await phones.take(coach)
  const { residents } = phones.services
  residents.say(coach.id, 'before')
  const { chat } = await open(phone, coach, friend)
  await expect.poll(() => texts(chat)).toEqual(['before'])
  phone.device.connectivity.setOnline(false)
  for (let n = 1; n <= 400; n++) residents.say(coach.id, `${n}`)
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => texts(chat)[0]).toBe('400')
  await expect.poll(() => texts(chat).at(-1)).toBe('371')
  while (chat.state.olderHistory !== 'complete') {
    chat.loadOlder()
    await new Promise((resolve) => setTimeout(resolve, 10))
  }
  const all = [...Array.from({ length: 400 }, (_, index) => `${400 - index}`), 'before']
  expect(texts(chat)).toEqual(all)
})

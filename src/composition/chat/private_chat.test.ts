import { describe, expect, it, vi } from 'vitest'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { connectedPhones } from '@/composition/test/connected_phones'
import { openedChats } from '@/composition/test/opened_chats'
import { StorageFailure } from '@/core/errors/failure'
import { failed } from '@/core/errors/result'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import { refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { PrivateFiles } from '@/platform/files/private_files'
import { wait } from '@/platform/promises/wait'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { createChatCubit } from './chat_holders'
import { createComposerCubit, createPrivateMessageCubit } from './private_message_holders'

const phones = connectedPhones()
const { open, texts, find } = openedChats()

describe('two people', () => {
  it('write, answer, edit and delete messages, and see what was read', async () => {
    const { chat: mine, said } = await open(await phones.take(coach), coach, athlete)
    const { chat: theirs } = await open(await phones.take(athlete), athlete, coach)
    mine.setTyping(true)
    await expect.poll(() => theirs.state.messageAction).toBe('typing')
    mine.send('سلام')
    await expect.poll(() => texts(theirs)).toEqual(['سلام'])
    await expect.poll(() => find(mine, 'سلام').status).toBe('seen')
    await expect.poll(() => theirs.state.messageAction).toBeNull()
    expect(said).toEqual([{ name: 'sendFeedback', messageKey: 'chat.request_sent' }])

    theirs.reply(find(theirs, 'سلام'))
    theirs.send('خوبی؟')
    expect(theirs.state.replyingToMessage).toBeNull()
    await expect.poll(() => texts(mine)).toEqual(['خوبی؟', 'سلام'])
    expect(find(mine, 'خوبی؟').repliedMessage).toMatchObject({
      isMine: true,
      payload: { content: 'سلام' },
    })
    await expect.poll(() => find(theirs, 'خوبی؟').status).toBe('seen')
    expect([mine.state.unreadCount, theirs.state.unreadCount]).toEqual([0, 0])

    mine.perform('edit', find(mine, 'سلام'))
    mine.saveEdit('سلام!')
    await expect.poll(() => texts(theirs)).toEqual(['خوبی؟', 'سلام!'])
    expect(mine.state.editing).toBeNull()

    theirs.perform('delete', find(theirs, 'خوبی؟'), true)
    theirs.perform('delete', find(theirs, 'خوبی؟'), true)
    await expect.poll(() => texts(mine)).toEqual(['سلام!'])
    mine.reply(find(mine, 'سلام!'))
    mine.clearHistory(true)
    await expect.poll(() => [texts(mine), texts(theirs)]).toEqual([[], []])
    expect(mine.state).toMatchObject({ replyingToMessage: null, clearingHistory: false })
    expect(said).toHaveLength(1)
  })

  it('see messages that they write at the same time in the same order', async () => {
    const { chat: mine } = await open(await phones.take(coach), coach, athlete)
    const { chat: theirs } = await open(await phones.take(athlete), athlete, coach)
    phones.services.faults.order({ method: 'EVENT', path: 'receive.message', delay: 600 })
    theirs.send('first')
    await expect.poll(() => texts(theirs)).toEqual(['first'])
    await expect.poll(() => find(theirs, 'first').status).toBe('sentSuccess')
    mine.send('second')
    await expect.poll(() => texts(mine)).toEqual(['second'])
    mine.loadOlder()
    await expect
      .poll(() => [texts(mine), texts(theirs)])
      .toEqual([
        ['second', 'first'],
        ['second', 'first'],
      ])
  })

  it('write timed messages, which disappear together with the quotes of them', async () => {
    const phone = await phones.take(coach)
    const { chat: mine } = await open(phone, coach, athlete)
    const { chat: theirs } = await open(await phones.take(athlete), athlete, coach)
    mine.setTtl(2)
    mine.send('secret')
    await expect.poll(() => texts(theirs)).toEqual(['secret'])
    theirs.reply(find(theirs, 'secret'))
    theirs.send('really?')
    await expect.poll(() => texts(mine)).toEqual(['really?', 'secret'])
    expect(find(mine, 'really?').repliedMessage?.payload.content).toBe('secret')
    await expect.poll(() => find(mine, 'secret').expiresAt).not.toBeNull()

    await expect.poll(() => [texts(mine), texts(theirs)]).toEqual([['really?'], ['really?']])
    await expect.poll(() => find(mine, 'really?').repliedMessage).toBeNull()
    mine.close()
    expect((await open(phone, coach, athlete)).chat.state.settings).toEqual({ ttlSeconds: 2 })
  })
})

it('never sends a message without the timer of its chat, even if the timer has not been read yet', async () => {
  const phone = await phones.take(coach)
  const { chat } = await open(phone, coach, friend)
  chat.setTtl(60)
  chat.close()
  const settings = phone.get(UserSettingRepository)
  const get = settings.get.bind(settings)
  vi.spyOn(settings, 'get').mockImplementation(async (wanted) => {
    await new Promise((resolve) => setTimeout(resolve, 50))
    return get(wanted)
  })
  const again = createPrivateMessageCubit(phone.get, { accountId: coach.id, peerId: friend.id })
  again.send('at once')
  await expect.poll(() => again.state.messages).toMatchObject([{ ttlSeconds: 60 }])
  const heard = () => phones.services.residents.read.map(({ text }) => text)
  await expect.poll(heard).toEqual(['at once'])
  again.close()

  vi.spyOn(settings, 'get').mockResolvedValue(failed(new StorageFailure()))
  const { chat: blind, said } = await open(phone, coach, friend)
  blind.send('unsafe')
  await expect.poll(() => said.map(({ name }) => name)).toContain('notice')
  expect(heard()).toEqual(['at once'])
})

it.each([
  ['right', 0],
  ['behind', 600_000],
])('a video keeps its quote and its place while it is copied, with a clock that is %s', async (_, behind) => {
  const phone = await phones.take(coach)
  const { chat } = await open(phone, coach, friend)
  phones.services.residents.say(coach.id, 'show me')
  await expect.poll(() => texts(chat)).toEqual(['show me'])
  vi.setSystemTime(Date.now() - behind)
  phone.device.connectivity.setOnline(false)
  const files = phone.get(PrivateFiles)
  const write = files.write.bind(files)
  let copy = () => {}
  vi.spyOn(files, 'write').mockImplementationOnce(async (...file) => {
    await new Promise<void>((resolve) => {
      copy = resolve
    })
    return write(...file)
  })
  chat.reply(find(chat, 'show me'))
  void chat.sendVideo(new Blob(['video']), 'a.mp4', { start: null, end: null, width: 4, height: 3 })
  await vi.advanceTimersByTimeAsync(1_000)
  await chat.send('and?')
  copy()
  const shown = () =>
    chat.state.messages.map(({ type, repliedMessage }) => [type, repliedMessage?.payload.content])
  await expect.poll(shown).toEqual([
    ['text', undefined],
    ['video', 'show me'],
    ['text', undefined],
  ])
})

it('keeps an offline message after a restart, and sends it once there is a connection', async () => {
  let phone = await phones.take(coach)
  const before = await open(phone, coach, friend)
  before.chat.send('one')
  await expect.poll(() => find(before.chat, 'one').status).toBe('seen')
  phone.device.connectivity.setOnline(false)
  before.chat.send('two')
  await expect.poll(() => texts(before.chat)[0]).toBe('two')
  const place = { localId: find(before.chat, 'one').localId, hidden: 12 }
  before.chat.keepPlace(place)
  before.chat.close()

  phone = await phones.restart(phone)
  const { chat } = await open(phone, coach, friend)
  expect(find(chat, 'two').status).toBe('sending')
  expect(chat.state.openedAt).toEqual(place)
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(2_000)
  await expect.poll(() => find(chat, 'two').status).toBe('seen')
})

it('puts refused texts back into the draft in their order, or keeps them for another try', async () => {
  let phone = await phones.take(coach)
  const refuse = (reason: string, times = 1) => {
    const answer = { status: 409, body: { reason } }
    phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer, times })
  }
  const messageKey = 'chat.error.subscription_required'
  refuse('subscription_required', 4)
  const { chat, said } = await open(phone, coach, friend)
  const composer = createComposerCubit(phone.get, chat)
  for (const text of ['one', 'two']) {
    composer.write(text)
    composer.send()
  }
  composer.write('new')
  await expect.poll(() => texts(chat)).toEqual([])
  await expect.poll(() => said).toContainEqual({ name: 'sendFeedback', messageKey: 'chat.words_waiting' })
  expect(said).toContainEqual({ name: 'sendFeedback', messageKey })
  expect(composer.state.text).toBe('new')
  composer.write('')
  await expect.poll(() => composer.state.text).toBe('one\ntwo')

  // The user leaves at once. The application ends after both messages were refused.
  composer.write('')
  composer.close()
  chat.send('three')
  chat.send('four')
  chat.close()
  const refused = () => phone.get(UserSettingRepository).getByKeyPrefix(refusedTextKeyPrefix(friend.id))
  await expect.poll(refused).toMatchObject({ value: [{}, {}] })
  phone = await phones.restart(phone)
  const again = await open(phone, coach, friend)
  const field = createComposerCubit(phone.get, again.chat)
  await expect.poll(() => field.state.text).toBe('three\nfour')
  expect(again.said).toEqual([{ name: 'sendFeedback', messageKey }])
  await expect.poll(refused).toMatchObject({ value: [] })

  refuse('push_failed')
  field.write('five')
  field.send()
  await expect.poll(() => texts(again.chat)).toEqual(['five'])
  await expect.poll(() => find(again.chat, 'five').status).toBe('failed')
  again.chat.perform('retry', find(again.chat, 'five'))
  await expect.poll(() => find(again.chat, 'five').status).toBe('seen')
})

it('loses no text of an edit: the next edit builds on it, and an edit that the service refuses is opened again', async () => {
  let phone = await phones.take(coach)
  let { chat, said } = await open(phone, coach, friend)
  let composer = createComposerCubit(phone.get, chat)
  const edit = (text: string, word: string) => {
    chat.perform('edit', find(chat, text))
    chat.saveEdit(word)
  }
  chat.send('one')
  await expect.poll(() => find(chat, 'one').status).toBe('seen')
  // Keeps the friend from sending the answer that she was about to write.
  phones.services.residents.leave(friend.id)
  phones.services.residents.come(friend.id)
  edit('one', 'two')
  await expect.poll(() => texts(chat)).toEqual(['two'])
  // Opens this edit before the first one is confirmed, and saves it afterwards.
  chat.perform('edit', find(chat, 'two'))
  await expect.poll(() => find(chat, 'two').revision).toBe(1)
  chat.saveEdit('three')
  await expect.poll(() => phones.services.residents.sees(coach.id).map(({ text }) => text)).toEqual(['three'])
  expect([said.splice(0), chat.state.editing]).toEqual([
    [{ name: 'sendFeedback', messageKey: 'chat.request_sent' }],
    null,
  ])

  await expect.poll(() => find(chat, 'three').revision).toBe(2)
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer, times: 2 })
  edit('three', 'four')
  await expect.poll(() => composer.state.text).toBe('four')
  expect(chat.state.editing).toMatchObject({ message: { revision: 2 } })
  expect(said).toEqual([{ name: 'notice', messageKey: 'chat.error.change_failed' }])
  await expect.poll(() => texts(chat)).toEqual(['three'])
  const refused = async () => {
    const settings = await phone.get(UserSettingRepository).getByKeyPrefix(refusedTextKeyPrefix(friend.id))
    return settings.ok && settings.value.map(({ value }) => value)
  }
  const before = await refused()
  chat.saveEdit('five')
  chat.close()
  await expect.poll(refused).toEqual([expect.any(String)])
  await expect.poll(refused).not.toEqual(before)
  phone = await phones.restart(phone)
  ;({ chat, said } = await open(phone, coach, friend))
  composer = createComposerCubit(phone.get, chat)
  await expect.poll(() => composer.state.text).toBe('five')
  chat.saveEdit('six')
  await expect.poll(() => phones.services.residents.sees(coach.id).map(({ text }) => text)).toEqual(['six'])
  expect(await refused()).toEqual([])
})

it('keeps and delivers a text that is sent while its chat is being cleared', async () => {
  const phone = await phones.take(coach)
  const { chat } = await open(phone, coach, friend)
  chat.send('old')
  await expect.poll(() => find(chat, 'old').status).toBe('seen')
  const { database } = phone.device
  const perform = database.perform.bind(database)
  // A long history takes this long on a phone.
  vi.spyOn(database, 'perform').mockImplementation(async (work, input) => {
    if (work.name === 'clearConversation') await wait(300)
    return perform(work, input)
  })
  const clearing = chat.clearHistory(true)
  chat.send('new')
  await clearing
  await expect.poll(() => texts(chat)).toEqual(['new'])
  await expect.poll(() => phones.services.residents.sees(coach.id)).toMatchObject([{ text: 'new' }])
})

it.each<[how: string, take: (chat: PrivateMessageCubit) => unknown]>([
  ['deletes the message', (chat) => chat.perform('delete', find(chat, 'one'), true)],
  ['clears the chat', (chat) => chat.clearHistory(true)],
])('restores the draft in place of an edit when the user %s', async (_, take) => {
  const phone = await phones.take(coach)
  const { chat } = await open(phone, coach, friend)
  const composer = createComposerCubit(phone.get, chat)
  chat.send('one')
  await expect.poll(() => find(chat, 'one').status).toBe('seen')
  composer.write('draft')
  chat.perform('edit', find(chat, 'one'))
  composer.write('secret')
  take(chat)
  await expect.poll(() => texts(chat)).toEqual([])
  expect(composer.state.text).toBe('draft')
})

it('opens a refused edit again only after the user has finished what they are writing', async () => {
  const phone = await phones.take(coach)
  const { chat, said } = await open(phone, coach, friend)
  const composer = createComposerCubit(phone.get, chat)
  chat.send('one')
  await expect.poll(() => find(chat, 'one').status).toBe('seen')
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  phone.device.connectivity.setOnline(false)
  chat.perform('edit', find(chat, 'one'))
  chat.saveEdit('two')
  await expect.poll(() => chat.state.editing).toBeNull()
  composer.write('new')
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => said).toContainEqual({ name: 'notice', messageKey: 'chat.error.change_failed' })
  await vi.advanceTimersByTimeAsync(1_000)
  expect([composer.state.text, chat.state.editing]).toEqual(['new', null])
  composer.send()
  await vi.advanceTimersByTimeAsync(500)
  composer.write('and')
  await vi.advanceTimersByTimeAsync(2_000)
  expect([composer.state.text, chat.state.editing]).toEqual(['and', null])
  composer.write('')
  await expect.poll(() => composer.state.text).toBe('two')
  await expect.poll(() => texts(chat)).toEqual(expect.arrayContaining(['new', 'one']))
})

it('tells the user when a message could not be copied', async () => {
  const { chat, said } = await open(await phones.take(coach), coach, friend)
  phones.services.residents.say(coach.id, 'hi')
  await expect.poll(() => texts(chat)).toEqual(['hi'])
  // Node has no clipboard.
  await chat.perform('copy', find(chat, 'hi'))
  expect(said).toEqual([{ name: 'notice', messageKey: 'errors.unknown_error' }])
})

it('a reply to a deleted message fails, and is sent without its quote when it is retried', async () => {
  const phone = await phones.take(coach)
  const { chat, said } = await open(phone, coach, friend)
  phones.services.residents.say(coach.id, 'hi')
  await expect.poll(() => texts(chat)).toEqual(['hi'])
  phone.device.connectivity.setOnline(false)
  chat.reply(find(chat, 'hi'))
  chat.send('hello')
  await expect.poll(() => texts(chat)).toEqual(['hello', 'hi'])
  chat.perform('delete', find(chat, 'hi'))
  await expect.poll(() => texts(chat)).toEqual(['hello'])
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => find(chat, 'hello').status).toBe('failed')
  expect(said).toEqual([{ name: 'sendFeedback', messageKey: 'chat.error.reply_target_deleted' }])
  chat.perform('retry', find(chat, 'hello'))
  await expect.poll(() => phones.services.residents.read).toMatchObject([{ text: 'hello', quote: null }])
})

it('keeps a draft until it is stored as a message, and does not show it again afterwards', async () => {
  const phone = await phones.take(coach)
  const kept = () => phone.get(SecureStorage).keys('draft/')
  const mina = await open(phone, coach, friend)
  const composer = createComposerCubit(phone.get, mina.chat)
  composer.write('hi')
  await expect.poll(kept).toHaveLength(1)
  const [key = ''] = await kept()
  const draft = (await phone.get(SecureStorage).read(key)) ?? ''
  composer.send()
  await expect.poll(() => texts(mina.chat)).toContain('hi')
  await expect.poll(kept).toEqual([])

  // As if the application had ended before it deleted the draft: the message and the draft are both stored.
  await phone.get(SecureStorage).write(key, draft)
  const again = await phones.restart(phone)
  const later = createComposerCubit(again.get, (await open(again, coach, friend)).chat)
  await expect.poll(() => again.get(SecureStorage).keys('draft/')).toEqual([])
  expect(later.state.text).toBe('')
})

it('shows the first message to somebody at once, and tells the user if the receiver has no key yet', async () => {
  let phone = await phones.take(coach)
  const path = '*/UserIdentity/PublicKey/*'
  phones.services.faults.order({ method: 'GET', path, answer: 'silent' })
  const first = await open(phone, coach, friend)
  first.chat.send('hi')
  await expect.poll(() => texts(first.chat)).toEqual(['hi'])
  expect(find(first.chat, 'hi').status).toBe('sending')
  first.chat.close()
  phone = await phones.restart(phone)
  await expect.poll(() => phones.services.residents.read).toMatchObject([{ text: 'hi' }])

  // The athlete has never signed in, so there is no key to encrypt the message with.
  const { chat, said } = await open(phone, coach, athlete)
  chat.send('hello')
  await expect
    .poll(() => said)
    .toEqual([{ name: 'sendFeedback', messageKey: 'chat.error.peer_not_signed_in' }])
  await expect.poll(() => find(chat, 'hello').status).toBe('failed')
  phones.services.residents.letters.register(athlete.id)
  chat.perform('retry', find(chat, 'hello'))
  await expect.poll(() => find(chat, 'hello').status).toBe('sentSuccess')
})

it('shows the messages that it can decrypt at once, even if the service does not answer about older keys', async () => {
  await phones.take(coach)
  phones.services.residents.say(coach.id, 'old')
  const phone = await phones.take(coach)
  const reset = { action: 'reset', password: 'blue horse 7', lossConfirmed: true } as const
  await phone.get(RecoverOrResetIdentityUseCase).call(coach.id, reset)
  phones.services.residents.say(coach.id, 'new')
  const { chat: before } = await open(phone, coach, friend)
  await expect.poll(() => texts(before)).toContain('new')
  before.close()
  const path = '/security/api/v1/UserIdentity/PublicKey/*'
  phones.services.faults.order({ method: 'GET', path, answer: 'silent', times: 20 })
  const { chat } = await open(await phones.restart(phone), coach, friend)
  const seen = () => chat.state.messages.map(({ decryptionStatus }) => decryptionStatus)
  await expect.poll(seen).toEqual(['success', 'pending'])
  await vi.advanceTimersByTimeAsync(60_000)
  await expect.poll(seen).toEqual(['success', 'keyMismatch'])
})

it('decrypts a message in the open chat as soon as the key for it can be fetched', async () => {
  const phone = await phones.take(coach)
  const path = '/security/api/v1/UserIdentity/PublicKey/*'
  phones.services.faults.order({ method: 'GET', path, answer: { status: 503 }, times: 1_000 })
  const { chat } = await open(phone, coach, friend)
  phones.services.residents.say(coach.id, 'hi')
  const seen = () => chat.state.messages.map(({ decryptionStatus }) => decryptionStatus)
  await expect.poll(seen).toEqual(['failed'])
  for (let minutes = 0; minutes < 6; minutes++) {
    await vi.advanceTimersByTimeAsync(60_000)
    await new Promise((resolve) => setImmediate(resolve))
  }
  phones.services.faults.clear()
  await vi.advanceTimersByTimeAsync(60_000)
  await expect.poll(seen).toEqual(['success'])
})

it('asks ever more rarely for a key that the service does not have, until there is a new one', async () => {
  const phone = await phones.take(coach)
  const decryption = vi.spyOn(phone.get(DecryptMessageListUseCase), 'call')
  decryption.mockImplementation(async (messages) =>
    messages.map((message) => ({ message, status: 'failed', quoteStatus: 'success', lacksKey: false })),
  )
  const { chat } = await open(phone, coach, friend)
  const list = createChatCubit(phone.get, coach.id)
  phones.services.residents.say(coach.id, 'hi')
  const seen = () => [chat.state.messages[0]?.decryptionStatus, list.state.chats[0]?.preview?.status]
  await expect.poll(seen).toEqual(['failed', 'failed'])
  decryption.mockClear()
  await vi.advanceTimersByTimeAsync(3_600_000)
  const asked = decryption.mock.calls.filter(([, options]) => !options?.localOnly)
  expect(asked.length).toBeLessThan(25)
  list.close()
  decryption.mockRestore()
  phone.get(DomainEventPublisher).publish(new PeerKeyUpdatedDomainEvent(coach.id, friend.id, 2))
  await expect.poll(() => texts(chat)).toEqual(['hi'])
})

it('decrypts messages in the open chat when the user recovers the key that another phone has created', async () => {
  const phone = await phones.take(coach)
  const another = await phones.take(coach)
  const { chat } = await open(phone, coach, friend)
  const withPassword = { password: 'blue horse 7', lossConfirmed: true }
  await another.get(RecoverOrResetIdentityUseCase).call(coach.id, { action: 'reset', ...withPassword })
  phones.services.residents.say(coach.id, 'hi')
  const seen = () => chat.state.messages.map(({ decryptionStatus }) => decryptionStatus)
  await expect.poll(seen).toEqual(['keyMismatch'])
  await vi.advanceTimersByTimeAsync(60_000)
  await phone.get(RecoverOrResetIdentityUseCase).call(coach.id, { action: 'recover', ...withPassword })
  await expect.poll(seen, { timeout: 3_000 }).toEqual(['success'])
})

it('after a key reset on another phone, the receiver can read everything that is sent from then on', async () => {
  const phone = await phones.take(coach)
  await phones.take(athlete)
  const { chat } = await open(phone, coach, athlete)
  chat.send('before')
  await expect.poll(() => find(chat, 'before').status).toBe('sentSuccess')
  const beginAnew = async () => {
    // Lets a minute pass: after a slow answer about the receiver's key, the phone sends for that long without waiting
    // for one.
    await vi.advanceTimersByTimeAsync(60_000)
    const another = await phones.take(athlete)
    const reset = { action: 'reset', password: 'blue horse 7', lossConfirmed: true } as const
    expect(await another.get(RecoverOrResetIdentityUseCase).call(athlete.id, reset)).toMatchObject({
      ok: true,
    })
    return open(another, athlete, coach)
  }
  const second = await beginAnew()
  chat.send('the chat stayed open')
  await expect.poll(() => texts(second.chat)).toContain('the chat stayed open')

  phone.device.connectivity.setOnline(false)
  chat.send('offline')
  await expect.poll(() => texts(chat)).toContain('offline')
  const third = await beginAnew()
  phones.services.faults.order({ method: 'POST', path: '/chat/api/users/state', answer: 'refused', times: 2 })
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(2_000)
  await expect.poll(() => texts(third.chat)).toContain('offline')

  // The phone knows that the athlete has another key, but cannot fetch it for a while.
  const path = '/security/api/v1/UserIdentity/PublicKey/*'
  const last = await beginAnew()
  phones.services.faults.order({ method: 'GET', path, answer: { status: 503 }, times: 1_000 })
  last.chat.send('I have a new phone')
  await expect.poll(() => phones.services.received.find('GET', path).at(-1)?.status).toBe(503)
  chat.send('patient')
  for (let seconds = 0; seconds < 60; seconds++) {
    await vi.advanceTimersByTimeAsync(1_000)
    await new Promise((resolve) => setImmediate(resolve))
  }
  expect(find(chat, 'patient').status).toBe('sending')
  phones.services.faults.clear()
  await expect
    .poll(async () => {
      await vi.advanceTimersByTimeAsync(1_000)
      return texts(last.chat)
    })
    .toContain('patient')
})

it('notices a key reset on another phone by a message that the user has sent from there', async () => {
  const phone = await phones.take(coach)
  const another = await phones.take(coach)
  const news: string[] = []
  const events = phone.get(DomainEventStream).on(IdentityRecoveryRequiredDomainEvent)
  events.subscribe(({ forUserId }) => news.push(forUserId))
  const reset = { action: 'reset', password: 'blue horse 7', lossConfirmed: true } as const
  await another.get(RecoverOrResetIdentityUseCase).call(coach.id, reset)
  const { chat } = await open(another, coach, friend)
  chat.send('new')
  await expect.poll(() => news).toEqual([coach.id])
})

import { expect, it, vi } from 'vitest'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { Interruption } from '@/composition/test/interruption'
import { openedChats } from '@/composition/test/opened_chats'
import { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { coach, friend } from '../../../local_services/people/first_people'
import { createComposerCubit } from './private_message_holders'

const phones = connectedPhones()
const opened = openedChats()
const { texts, find } = opened
const conversation = { accountId: coach.id, peerId: friend.id }

async function open(phone: ConnectedPhone) {
  const { chat, said } = await opened.open(phone, coach, friend)
  return {
    chat,
    said,
    composer: createComposerCubit(phone.get, chat),
    words: phone.get(UnsentWords).of(conversation),
  }
}

const interrupt = ({ get }: ConnectedPhone, point: number) =>
  new Interruption(point, 'killed')
    .watch(get(PrivateMessageRepository), 'add')
    .watch(get(UserSettingRepository), 'delete')
    .watch(get(ChatMutationRepository), 'clearChat')
    .watch(get(ChatMutationRepository), 'queueEdit')

/**
 * Kills the application before and after each write of a text or its draft, and checks what is left after a restart.
 */
async function killEverywhere(
  prepare: (phone: ConnectedPhone, point: number) => Promise<() => Promise<unknown>>,
  check: (phone: ConnectedPhone, point: number) => Promise<void>,
) {
  let phone = await phones.take(coach)
  for (let point = 0, isThere = true; isThere; point++) {
    const work = await prepare(phone, point)
    const words = phone.get(UnsentWords).of(conversation)
    const interruption = interrupt(phone, point).watch(phone.get(SecureStorage), 'writeAll')
    await Promise.race([work().then(() => words.saved()), interruption.isKilled])
    isThere = interruption.end()
    // The killed application must not write anything later, either.
    interrupt(phone, 0)
    void words.forget()
    phone = await phones.restart(phone)
    await check(phone, point)
    phone.device.connectivity.setOnline(true)
  }
}

it('a sent text is either a message or a draft, wherever the application is killed, and the next draft does not overwrite it', async () => {
  await killEverywhere(
    async (phone, point) => {
      phone.device.connectivity.setOnline(false)
      const { chat, composer, words } = await open(phone)
      await words.restore()
      composer.write(`sent ${point}`)
      await words.saved()
      return async () => {
        const sent = chat.send(`sent ${point}`)
        composer.write('next')
        await sent
      }
    },
    async (phone, point) => {
      const { chat, composer, words } = await open(phone)
      await words.restore()
      const all = [...texts(chat), ...composer.state.text.split('\n')]
      expect(all.filter((text) => text === `sent ${point}`)).toHaveLength(1)
    },
  )
})

it('a draft is deleted together with its conversation or not at all, wherever the application is killed', async () => {
  const isListed = async ({ device }: ConnectedPhone) =>
    (await device.database.first('SELECT 1 FROM chats WHERE user_account_id=?', [coach.id])) !== null
  const found = new Set<boolean>()
  await killEverywhere(
    async (phone) => {
      const { chat, composer, words } = await open(phone)
      await chat.send('hi')
      await expect.poll(() => find(chat, 'hi').status).toBe('seen')
      phone.device.connectivity.setOnline(false)
      composer.write('half a word')
      await words.saved()
      const params = { peerId: friend.id, forEveryone: false, removeConversation: true }
      return () => phone.get(DeleteChatUseCase).call(coach.id, params)
    },
    async (phone) => {
      const wasListed = await isListed(phone)
      found.add(wasListed)
      const words = phone.get(UnsentWords).of(conversation)
      await words.restore()
      words.fill()
      expect(words.draft.text).toBe(wasListed ? 'half a word' : '')
    },
  )
  expect([...found]).toEqual([true, false])
})

it('an edit is either saved or still open, wherever the application is killed', async () => {
  await killEverywhere(
    async (phone, point) => {
      const { chat, composer, words } = await open(phone)
      await chat.send(`one ${point}`)
      await expect.poll(() => find(chat, `one ${point}`).status).toBe('seen')
      phone.device.connectivity.setOnline(false)
      chat.perform('edit', find(chat, `one ${point}`))
      composer.write(`two ${point}`)
      await words.saved()
      return () => chat.saveEdit(`two ${point}`)
    },
    async (phone, point) => {
      const { chat, composer, words } = await open(phone)
      await words.restore()
      const isSaved = texts(chat)[0] === `two ${point}`
      await expect.poll(() => composer.state.text).toBe(isSaved ? '' : `two ${point}`)
      expect(words.draft.text).toBe('')
      chat.cancelEdit()
      chat.close()
    },
  )
})

it('a refused reply comes back with its quote, even after a restart, and waits while another one is being written', async () => {
  let phone = await phones.take(coach)
  const answer = { status: 409, body: { reason: 'subscription_required' } }
  phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer, times: 2 })
  let { chat, said, composer } = await open(phone)
  const answered = () => chat.state.replyingToMessage?.payload.content
  for (const text of ['A?', 'B?']) phones.services.residents.say(coach.id, text)
  await expect.poll(() => texts(chat)).toHaveLength(2)
  phone.device.connectivity.setOnline(false)
  for (const question of ['A', 'B']) {
    chat.reply(find(chat, `${question}?`))
    composer.write(question.toLowerCase())
    composer.send()
    expect([composer.state.text, answered()]).toEqual(['', undefined])
    await expect.poll(() => texts(chat)).toContain(question.toLowerCase())
  }
  phone.device.connectivity.setOnline(true)
  await vi.advanceTimersByTimeAsync(2_000)
  await expect.poll(() => [composer.state.text, answered()]).toEqual(['a', 'A?'])
  await expect.poll(() => said).toContainEqual({ name: 'sendFeedback', messageKey: 'chat.words_waiting' })
  await phone.get(UnsentWords).of(conversation).saved()
  chat.close()

  phone = await phones.restart(phone)
  ;({ chat, said, composer } = await open(phone))
  await expect.poll(() => [composer.state.text, answered()]).toEqual(['a', 'A?'])
  expect(said).toEqual([{ name: 'sendFeedback', messageKey: 'chat.words_waiting' }])
  // The second tap of a double tap finds nothing to send.
  composer.send()
  composer.send()
  await expect.poll(() => find(chat, 'a').repliedMessage?.payload.content).toBe('A?')
  await expect.poll(() => [composer.state.text, answered()]).toEqual(['b', 'B?'])
  expect(texts(chat)).not.toContain('b')
})

it('the draft and its quote come back after an edit, followed by the texts of edits that were interrupted', async () => {
  const phone = await phones.take(coach)
  const { chat, composer } = await open(phone)
  const texts = ['one', 'two', 'three']
  for (const text of texts) await chat.send(text)
  for (const text of texts) await expect.poll(() => find(chat, text).status).toBe('seen')
  const edit = (text: string) => chat.perform('edit', find(chat, text))
  chat.reply(find(chat, 'one'))
  composer.write('on my way')
  edit('one')
  expect(composer.state.text).toBe('one')
  edit('two')
  expect(composer.state.text).toBe('two')
  composer.write('two!')
  edit('three')
  expect(composer.state.text).toBe('three')
  chat.cancelEdit()
  expect(composer.state.text).toBe('on my way\ntwo!')
  expect(chat.state.replyingToMessage?.payload.content).toBe('one')

  edit('three')
  composer.write('three!')
  await phone.get(DeletePrivateMessageUseCase).call(coach.id, { localId: find(chat, 'three').localId })
  await expect.poll(() => composer.state.text).toBe('on my way\ntwo!\nthree!')
})

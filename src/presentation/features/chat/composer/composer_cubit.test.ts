import { expect, it } from 'vitest'
import { MessageDrafts } from '@/application/chat/messages/message_drafts'
import { DefaultGuard } from '@/core/errors/default_guard'
import { success } from '@/core/errors/result'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SampleChat } from '../test/sample_chat'
import { sampleMessage } from '../test/sample_conversation'
import { ComposerCubit } from './composer_cubit'

const guard = new DefaultGuard({ capture: () => {} })
const edit = (n: number) => ({ editing: { message: sampleMessage(n, `message ${n}`), isSaving: false } })

function setUp(storage = new MemorySecureStorage()) {
  const chat = new SampleChat()
  const sent = { id: '' }
  const settings = {
    get: async ({ accountId, key }: { accountId: string; key: string }) =>
      success({ accountId, key, value: sent.id }),
  }
  const drafts = new MessageDrafts(storage, settings, guard)
  const composer = new ComposerCubit(chat, drafts)
  return { chat, composer, drafts, sent, storage }
}

it('has what was typed when the chat is opened again, until it is sent', async () => {
  const before = setUp()
  before.composer.write('سلا')
  before.composer.write('سلام')
  before.composer.close()
  await expect.poll(() => before.storage.read('draft/me/peer')).toContain('"سلام"')

  const { chat, composer, drafts, sent, storage } = setUp(before.storage)
  await expect.poll(() => composer.state.text).toBe('سلام')
  composer.write('سلام!')
  composer.send()
  expect(await drafts.get(chat.conversation)).toBe('')
  // The application can end before the message is stored.
  await expect.poll(() => storage.read('draft/me/peer')).toContain('"سلام!"')
  await drafts.settle(chat.conversation)
  await expect.poll(() => storage.read('draft/me/peer')).toContain('"سلام!"')
  const asked = chat.asked.at(-1)
  expect(asked).toEqual(['send', 'سلام!', expect.any(String)])
  sent.id = String(asked?.[2])
  await drafts.settle(chat.conversation)
  await expect.poll(() => storage.read('draft/me/peer')).toBeNull()
})

it('gives back what stood there before one message after the other was edited', async () => {
  const { chat, composer, drafts } = setUp()
  composer.write('on my way')
  chat.show(edit(1))
  expect(composer.state.text).toBe('message 1')
  composer.write('message one')
  chat.show(edit(2))
  expect(composer.state.text).toBe('message 2')
  expect(await drafts.get(chat.conversation)).toBe('on my way')
  chat.show({ editing: null })
  expect(composer.state.text).toBe('on my way')
})

it('takes back a message that was not stored, unless there are other words already', () => {
  const { chat, composer } = setUp()
  const reply = sampleMessage(1)
  composer.write('  hello ')
  composer.send()
  expect([composer.state.text, chat.asked.at(-1)]).toEqual(['', ['send', 'hello', expect.any(String)]])
  chat.tell({ name: 'textNotSent', text: 'hello', replyingToMessage: reply })
  expect([composer.state.text, chat.asked.at(-1)]).toEqual(['hello', ['reply', reply]])
  chat.tell({ name: 'textNotSent', text: 'earlier', replyingToMessage: null })
  expect(composer.state.text).toBe('hello')
})

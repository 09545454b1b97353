import { expect, it } from 'vitest'
import { MessageDrafts } from '@/application/chat/messages/message_drafts'
import { DefaultGuard } from '@/core/errors/default_guard'
import { success } from '@/core/errors/result'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SampleChat } from '../test/sample_chat'
import { sampleMessage } from '../test/sample_conversation'
import { ComposerCubit } from './composer_cubit'

const guard = new DefaultGuard({ capture: () => {} })
const edit = (n: number) => {
  const text = `message ${n}`
  return { editing: { message: sampleMessage(n, text), text, isSaving: false } }
}

function setUp(storage = new MemorySecureStorage()) {
  const chat = new SampleChat()
  const sent = { id: '' }
  const settings = {
    get: async ({ accountId, key }: { accountId: string; key: string }) =>
      success({ accountId, key, value: sent.id }),
  }
  const messageKey = 'chat.error.subscription_required' as const
  const refused = new Map<string, string>()
  const texts = {
    getAll: async () => Array.from(refused, ([key, text]) => ({ key, text, messageKey, edited: null })),
    delete: async (_accountId: string, key: string) => void refused.delete(key),
  }
  const drafts = new MessageDrafts(storage, settings, texts, guard)
  const composer = new ComposerCubit(chat, drafts)
  return { chat, composer, drafts, refused, sent, storage }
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

it('a draft still knows what it answers when the chat is opened again, also after an edit', async () => {
  const before = setUp()
  const answered = sampleMessage(7, 'Are you there?')
  before.chat.show({ replyingToMessage: answered })
  before.composer.write('yes')
  before.chat.show({ replyingToMessage: null, ...edit(1) })
  before.chat.show({ editing: null })
  const asked = ['replyAgain', answered.messageId]
  expect(before.chat.asked.at(-1)).toEqual(asked)
  before.chat.show({ replyingToMessage: answered })
  await expect.poll(() => before.storage.read('draft/me/peer')).toContain(answered.messageId)
  before.composer.close()

  const { chat, composer, storage } = setUp(before.storage)
  await expect.poll(() => chat.asked.at(-1)).toEqual(asked)
  chat.show({ replyingToMessage: answered })
  chat.show({ replyingToMessage: null })
  expect(composer.state.text).toBe('yes')
  await expect.poll(() => storage.read('draft/me/peer')).not.toContain('answers')
})

it('gives back what stood there before one message after the other was edited, with what was half-written', async () => {
  const { chat, composer, storage } = setUp()
  composer.write('on my way')
  chat.show(edit(1))
  expect(composer.state.text).toBe('message 1')
  composer.write('message one')
  chat.show(edit(2))
  expect(composer.state.text).toBe('message 2')
  await expect.poll(() => storage.read('draft/me/peer')).toContain('on my way')
  chat.show({ editing: null })
  expect(composer.state.text).toBe('on my way\nmessage one')

  chat.show(edit(3))
  composer.write('message three')
  chat.tell({ name: 'editedMessageGone' })
  chat.show({ editing: null })
  expect(composer.state.text).toBe('on my way\nmessage one\nmessage three')

  // A refused edit begins with what was typed for it, which stands nowhere else.
  chat.show({ editing: { ...edit(4).editing, text: 'refused' } })
  chat.tell({ name: 'editedMessageGone' })
  chat.show({ editing: null })
  expect(composer.state.text).toBe('on my way\nmessage one\nmessage three\nrefused')
})

it('takes back what was not stored or was refused, behind other words and as far as there is room', async () => {
  const { chat, composer, refused, storage } = setUp()
  chat.isFull = true
  composer.write('  hello ')
  composer.send()
  composer.write('new')
  await expect.poll(() => composer.state.text).toBe('new\nhello')

  refused.set('1', 'one').set('2', 'x'.repeat(4_990)).set('3', 'three')
  chat.tell({ name: 'textRefused' })
  chat.tell({ name: 'textRefused' })
  await expect.poll(() => composer.state.text).toBe('new\nhello\none')
  await expect.poll(() => [...refused.keys()]).toEqual(['2', '3'])
  chat.isFull = false
  composer.send()
  await expect.poll(() => composer.state.text).toHaveLength(4_996)
  await expect.poll(() => refused.size).toBe(0)
  expect(await storage.read('draft/me/peer')).toContain('three')
})

it('neither loses nor repeats refused words when the application ends on their way into the draft', async () => {
  const before = setUp()
  before.composer.write('draft')
  before.refused.set('1', 'one')
  before.chat.tell({ name: 'textRefused' })
  await expect.poll(() => before.storage.read('draft/me/peer')).toContain('one')
  // They stand in the draft, and were not deleted yet.
  const after = setUp(before.storage)
  after.refused.set('1', 'one').set('2', 'two')
  after.composer.write('typed at once')
  await expect.poll(() => after.composer.state.text).toBe('draft\none\ntyped at once\ntwo')
  await expect.poll(() => after.refused.size).toBe(0)
})

it('keeps a draft also when something was sent before it was read', async () => {
  const before = setUp()
  before.composer.write('draft')
  await expect.poll(() => before.storage.read('draft/me/peer')).toContain('draft')
  const { composer, storage } = setUp(before.storage)
  composer.write('hi')
  composer.send()
  await expect.poll(() => composer.state.text).toBe('draft')
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(await storage.read('draft/me/peer')).toContain('draft')
})

import { expect, it, vi } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import type { RefusedText } from './refused_texts'
import { UnsentWords } from './unsent_words'

const conversation = { accountId: 'me', peerId: 'peer' }
const key = 'draft/me/peer'
const guard = new DefaultGuard({ capture: () => {} })

/** The storage, which remains when the application ends. */
class Phone {
  readonly storage = new MemorySecureStorage()
  /** The ids of all words that have become messages. */
  readonly gone: string[] = []
  refused: RefusedText[] = []
  readonly settings = {
    get: async (): Promise<Result<UserSetting | null>> =>
      success({ accountId: 'me', key: '', value: this.gone.join(' ') }),
  }

  refuse(id: string, text: string, { answers = null, editedId = null }: Partial<RefusedText> = {}): void {
    const messageKey = 'chat.error.subscription_required'
    this.refused.push({ id, text, answers, editedId, messageKey })
  }

  async findRefused(): Promise<RefusedText[]> {
    return [...this.refused]
  }

  /** Stands for a start of the application: the words of earlier calls must not be used any more. */
  open() {
    const refused = {
      getAll: () => this.findRefused(),
      delete: async (_accountId: string, gone: string) => {
        this.refused = this.refused.filter(({ id }) => id !== gone)
      },
    }
    const { storage, settings } = this
    return new UnsentWords({ storage, settings, refused, guard }).of(conversation)
  }

  /** Starts the application, and fills the input field because the user is not typing. */
  async start() {
    const words = this.open()
    const told = await words.restore()
    words.fill()
    return { words, told }
  }

  read(): Promise<string | null> {
    return this.storage.read(key)
  }
}

it('keeps the typed text and the message that it answers until it has become a message', async () => {
  const phone = new Phone()
  const { words: before } = await phone.start()
  before.answer('7')
  before.write('سلا')
  before.write('سلام')
  await before.saved()
  const { words } = await phone.start()
  expect(words.draft).toMatchObject({ text: 'سلام', answers: '7' })
  const { ids } = words.send('سلام!')
  words.write('next')
  await words.saved()
  // The application can end before the message is stored (here), or before the words are removed (below).
  expect((await phone.start()).words.draft).toMatchObject({ text: 'سلام!\nnext', answers: '7' })
  const { words: later } = await phone.start()
  const sent = later.send(later.draft.text)
  phone.gone.push(...sent.ids)
  expect((await phone.start()).words.draft.text).toBe('')
  expect(sent.ids).toEqual(expect.arrayContaining([...ids]))
})

it('puts text that could not be stored as a message behind newer text, and lets the user remove the reply', async () => {
  const phone = new Phone()
  const { words } = await phone.start()
  words.answer('7')
  words.write(' yes ')
  const { ids } = words.send('yes')
  words.write('new')
  words.giveBack(ids)
  expect([words.draft.text, words.isWaiting]).toEqual(['new', true])
  words.fill()
  expect(words.draft).toMatchObject({ text: 'new\nyes', answers: '7' })
  words.answer(null)
  await words.saved()
  expect((await phone.start()).words.draft).toMatchObject({ text: 'new\nyes', answers: null })
})

it('keeps newer text if a message was stored although its sender got an error', async () => {
  const phone = new Phone()
  const { words } = await phone.start()
  words.write('sent')
  const { ids } = words.send('sent')
  phone.gone.push(...ids)
  words.write('next')
  words.giveBack(ids)
  await words.saved()
  expect((await phone.start()).words.draft.text).toContain('next')
})

it('returns refused texts behind the typed text, if there is room and they do not answer another message', async () => {
  const phone = new Phone()
  const { words } = await phone.start()
  words.write('new')
  phone.refuse('1', 'yes', { answers: 'A' })
  phone.refuse('2', 'no', { answers: 'B' })
  phone.refuse('3', 'x'.repeat(4_999), { answers: 'B' })
  expect(await words.restore()).toBe('chat.error.subscription_required')
  expect(words.draft.text).toBe('new')
  words.fill()
  expect([words.draft, words.isWaiting]).toMatchObject([{ text: 'new\nyes', answers: 'A' }, true])
  await words.saved()
  expect(phone.refused).toEqual([])

  const { words: later, told } = await phone.start()
  expect([told, later.draft, later.isWaiting]).toMatchObject([null, { text: 'new\nyes', answers: 'A' }, true])
  later.remove(later.send('new\nyes').ids)
  expect(later.draft.text).toBe('')
  later.fill()
  expect([later.draft, later.isWaiting]).toMatchObject([{ text: 'no', answers: 'B' }, true])
  later.remove(later.send('no').ids)
  later.fill()
  expect([later.draft.text.length, later.isWaiting]).toEqual([4_999, false])
})

it('neither loses nor doubles refused texts if the application ends while they return to the input field', async () => {
  const phone = new Phone()
  const { words: before } = await phone.start()
  before.write('draft')
  phone.refuse('1', 'one')
  phone.refuse('2', 'edited', { editedId: 5 })
  // An earlier refused edit of the same message had the same id, and its text was sent as a new message.
  phone.gone.push('2')
  const { refused } = phone
  await before.restore()
  await before.saved()
  // The application ended after it had stored the refused words with the others, but before it deleted the refusals.
  phone.refused = refused
  phone.refuse('3', 'three')
  const { words, told } = await phone.start()
  expect([words.draft.text, told]).toEqual(['draft\none\nthree', 'chat.error.subscription_required'])
  expect(words.edits).toMatchObject([{ localId: 5, text: 'edited' }])
  await words.saved()
  expect(phone.refused).toEqual([])
  expect((await phone.start()).words.edits).toHaveLength(1)
  // The edited message was deleted elsewhere.
  words.returnEdit(5)
  expect([words.draft.text, words.edits]).toEqual(['draft\none\nthree\nedited', []])
})

it('stores text that did not fit on the disk as soon as there is room', async () => {
  vi.useFakeTimers()
  const phone = new Phone()
  const { words } = await phone.start()
  const write = vi.spyOn(phone.storage, 'writeAll').mockRejectedValue(new Error('full'))
  for (const text of ['س', 'سل', 'سلام']) {
    words.write(text)
    await words.saved()
  }
  write.mockClear()
  // However much was typed, there is only one attempt at a time to store it.
  await vi.advanceTimersByTimeAsync(31_000)
  expect(write).toHaveBeenCalledOnce()
  write.mockRestore()
  await vi.advanceTimersByTimeAsync(60_000)
  vi.useRealTimers()
  expect((await phone.start()).words.draft.text).toBe('سلام')
})

it('does not overwrite stored text that could not be read', async () => {
  const phone = new Phone()
  const { words: before } = await phone.start()
  before.write('draft')
  await before.saved()
  for (const fail of [
    () => vi.spyOn(phone.storage, 'readIntact').mockRejectedValueOnce(new Error('busy')),
    () => vi.spyOn(phone.settings, 'get').mockResolvedValueOnce(failed(new StorageFailure())),
  ]) {
    fail()
    const { words } = await phone.start()
    expect(words.draft.text).toBe('')
    words.write('!')
    await words.saved()
    expect([words.draft.text, words.isWaiting]).toEqual(['!', true])
  }
  expect((await phone.start()).words.draft.text).toBe('!\n!\ndraft')
})

it('does not change the stored text if something is typed or sent before it has been read', async () => {
  const phone = new Phone()
  const { words: before } = await phone.start()
  before.answer('A')
  before.write('draft')
  await before.saved()
  const words = phone.open()
  words.write('hi')
  const { ids } = words.send('hi')
  words.write('next')
  words.remove(ids)
  await words.restore()
  expect([words.draft, words.isWaiting]).toMatchObject([{ text: 'next', answers: null }, true])
  words.remove(words.send('next').ids)
  words.fill()
  expect(words.draft).toMatchObject({ text: 'draft', answers: 'A' })
})

it('keeps the newer text of an edit that was begun again before the stored one was read', async () => {
  const phone = new Phone()
  const { words: before } = await phone.start()
  before.edit(5, 'at 5')
  await before.saved()
  const words = phone.open()
  words.edit(5, 'at 6')
  await words.restore()
  expect(words.edits).toMatchObject([{ localId: 5, text: 'at 6' }])
})

it('does not return a refused text that is sent while another search for refused texts is running', async () => {
  const phone = new Phone()
  phone.refuse('1', 'one')
  const words = phone.open()
  let answer = () => {}
  const late = new Promise<void>((resolve) => {
    answer = resolve
  })
  const answers = [null, late]
  vi.spyOn(phone, 'findRefused').mockImplementation(async () => {
    const found = [...phone.refused]
    await answers.shift()
    return found
  })
  const first = words.restore()
  const second = words.restore()
  await first
  words.fill()
  words.remove(words.send('one').ids)
  answer()
  await second
  expect([words.draft.text, words.isWaiting]).toEqual(['', false])
})

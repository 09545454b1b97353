import { Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import { valueOr } from '@/core/errors/result'
import { integer, list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { TextKey } from '@/core/texts/text_table'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { longestText } from '@/domain/chat/messages/longest_text'
import { goneWordsSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { onceDone } from '@/platform/promises/once_done'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { RefusedTexts } from './refused_texts'

interface Words {
  /**
   * The database notes them with the message that is made of the words, so these never stand beside it. Joined texts
   * have the ids of all; a refused one is called by the setting in which it has waited.
   */
  readonly ids: readonly string[]
  readonly text: string
  /** The server's id of the message that they answer. */
  readonly answers: string | null
}

/** For a message that is there, in place of what it says. */
interface EditWords extends Words {
  readonly kind: 'edit'
  readonly localId: number
}

/** Of a new message. `leaving`: sent, and not stored yet. `returned`: refused or given back, until the field has room. */
interface WaitingWords extends Words {
  readonly kind: 'leaving' | 'returned'
}

type SetAside = EditWords | WaitingWords

interface AllWords {
  /** For a new message: what stands in the field, or behind the edit that is open. */
  readonly draft: Words
  readonly setAside: readonly SetAside[]
}

/** Whatever was on its way when the application ended has returned. */
const readWords = object<SetAside>((field) => {
  const words = {
    ids: field('ids', list(text)),
    text: field('text', text),
    answers: field('answers', text, null),
  }
  if (field('kind', text, null) !== 'edit') return { ...words, kind: 'returned' }
  return { ...words, kind: 'edit', localId: field('localId', integer) }
})

export interface WordsServices {
  readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll'>
  readonly settings: Pick<UserSettingRepository, 'get'>
  readonly refused: Pick<RefusedTexts, 'getAll' | 'delete'>
  readonly guard: Guard
}

/** In milliseconds. */
const secondTryAfter = 30_000

/**
 * All that was written in a conversation and is no message: kept until it is one, or its user has done with it. It is as
 * secret as messages, which the device stores sealed too.
 */
export class ConversationWords {
  /** Also of a single letter. */
  readonly changes = new Subject<void>()
  /** Its user is at the field. Said before anything changes. */
  readonly uses = new Subject<void>()
  private all: AllWords = { draft: blank(), setAside: [] }
  /** The ids of refused texts that stand here: once they are stored, `RefusedTexts` can forget them. */
  private readonly taken = new Set<string>()
  private saving: Promise<void> | null = null
  private secondTry: ReturnType<typeof setTimeout> | undefined
  private isForgotten = false
  private readonly restoring = new AsyncMutex()

  constructor(
    private readonly conversation: Conversation,
    private readonly key: string,
    private readonly services: WordsServices,
  ) {}

  get draft(): Words {
    return this.all.draft
  }

  get hasDraft(): boolean {
    return !isBlank(this.draft)
  }

  get edits() {
    return this.all.setAside.filter((one) => one.kind === 'edit')
  }

  /** Something has returned that is not in the field yet. */
  get isWaiting(): boolean {
    return this.all.setAside.some(({ kind }) => kind === 'returned')
  }

  write(words: string): void {
    this.use({ draft: { ...this.draft, text: words } })
  }

  /** The server's id of a message. */
  answer(messageId: string | null): void {
    this.use({ draft: { ...this.draft, answers: messageId } })
  }

  /** Null when its user has done with the edit. */
  edit(localId: number, words: string | null): void {
    const edit = this.edits.find((one) => one.localId === localId) ?? { ...blank(), kind: 'edit', localId }
    const others = this.all.setAside.filter((one) => one !== edit)
    this.use({ setAside: words === null ? others : [{ ...edit, text: words }, ...others] })
  }

  /** There is no message any more for which it was typed, or its user has turned to another one: it joins the draft. */
  returnEdit(localId: number): void {
    const edit = this.edits.find((one) => one.localId === localId)
    if (!edit) return
    const others = this.all.setAside.filter((one) => one !== edit)
    const { draft, setAside } = withReturned({ draft: this.draft, setAside: [{ ...edit, kind: 'returned' }] })
    this.change({ draft, setAside: [...others, ...setAside] })
  }

  /** The text is about to be a message. Until `remove` or `giveBack` it stands nowhere else. */
  send(words: string): Words {
    const leaving = { ...this.draft, kind: 'leaving', text: words } as const
    this.use({ draft: blank(), setAside: [...this.all.setAside, leaving] })
    return leaving
  }

  /** They are a message, or were cleared. */
  remove(ids: readonly string[]): void {
    const gone = new Set(ids)
    const { draft, setAside } = this.all
    const remaining = setAside.filter((one) => !isGone(one, gone))
    this.change({ draft: isGone(draft, gone) ? blank() : draft, setAside: remaining })
  }

  giveBack(ids: readonly string[]): void {
    const isIt = (one: SetAside) => one.kind === 'leaving' && one.ids === ids
    const setAside = this.all.setAside.map((one) => (isIt(one) ? { ...one, kind: 'returned' as const } : one))
    this.change({ setAside })
  }

  /** What has returned goes into the field, as far as there is room. Only for when nobody is at it. */
  fill(): void {
    const filled = withReturned(this.all)
    if (filled.draft !== this.draft) this.change(filled)
  }

  /** Finds what was stored or refused. Answers what the user is to be told of refused messages. */
  async restore(): Promise<TextKey | null> {
    const restore = () => this.load().then(() => this.takeRefused())
    const context = 'ConversationWords.restore'
    const restored = this.restoring.synchronized(() => this.services.guard.runAsync(restore, { context }))
    return valueOr(await restored, null)
  }

  /**
   * The ids of all edits: when the messages are cleared, what was typed for them must not return as new ones. With a
   * deleted conversation everything goes.
   */
  async idsToClear({ isDeleted }: { isDeleted: boolean }): Promise<readonly string[]> {
    await this.services.guard.runBoundary(this.load, 'ConversationWords.idsToClear')
    const cleared = isDeleted ? [this.draft, ...this.all.setAside] : this.edits
    return cleared.flatMap(({ ids }) => ids)
  }

  /** Its account has left: nothing is stored any more after this. */
  forget(): Promise<void> {
    this.isForgotten = true
    return this.saved()
  }

  async saved(): Promise<void> {
    await this.saving
  }

  /** Done once: until it is, nothing is stored over it. */
  private readonly load = onceDone(async () => {
    const { key, conversation } = this
    const stored = (await this.services.storage.readIntact([key]))[key]
    if (!stored) return
    const { accountId, peerId } = conversation
    const setting = await this.services.settings.get({ accountId, key: goneWordsSettingKey(peerId) })
    if (!setting.ok) throw new Error('Nobody knows which words are messages by now')
    const gone = new Set(setting.value?.value.split(' '))
    const found = parseJson(stored, orNull(list(readWords))) ?? []
    this.add(found.filter((one) => !isGone(one, gone)))
  })

  private async takeRefused(): Promise<TextKey | null> {
    // Before the wait: during it they can become a message.
    const known = new Set([this.draft, ...this.all.setAside].flatMap(({ ids }) => ids))
    const found = await this.services.refused.getAll(this.conversation)
    const news = found.filter(({ id }) => !known.has(id))
    for (const { id } of found) this.taken.add(id)
    const returned = news.map(({ id, text: words, answers, editedId }): SetAside => {
      // The next refused edit of the same message has the same setting, also when this one has become a message.
      const refused = { ids: [id, ...blank().ids], text: words, answers }
      return editedId === null
        ? { ...refused, kind: 'returned' }
        : { ...refused, kind: 'edit', localId: editedId }
    })
    if (found.length > 0) this.add(returned)
    return news.findLast(({ editedId }) => editedId === null)?.messageKey ?? null
  }

  /** A message has one edit: whoever has begun it anew goes on with that. */
  private add(found: readonly SetAside[]): void {
    const edited = new Set(this.edits.map(({ localId }) => localId))
    const news = found.filter((one) => one.kind !== 'edit' || !edited.has(one.localId))
    this.change({ setAside: [...this.all.setAside, ...news] })
  }

  private use(changes: Partial<AllWords>): void {
    this.uses.next()
    this.change(changes)
  }

  private change(changes: Partial<AllWords>): void {
    this.all = { ...this.all, ...changes }
    this.saving ??= this.services.guard.runBoundary(() => this.save(), 'ConversationWords.save')
    this.changes.next()
  }

  /** One write after the other: sealing takes its time, and the last letter must win. */
  private async save(): Promise<void> {
    try {
      await this.load()
      let saved: AllWords
      do {
        saved = this.all
        await this.store(saved)
      } while (saved !== this.all)
    } catch (error) {
      // The device may be full for a while, and nobody need type again before the application ends.
      clearTimeout(this.secondTry)
      this.secondTry = setTimeout(() => this.change({}), secondTryAfter)
      throw error
    } finally {
      this.saving = null
    }
  }

  private async store({ draft, setAside }: AllWords): Promise<void> {
    if (this.isForgotten) return
    const taken = [...this.taken]
    // In the order in which they were written.
    const leaving = setAside.filter(({ kind }) => kind === 'leaving')
    const others = setAside.filter(({ kind }) => kind !== 'leaving')
    const texts = [...leaving, draft, ...others].filter((one) => one.text !== '')
    await this.services.storage.writeAll({ [this.key]: texts.length > 0 ? JSON.stringify(texts) : null })
    for (const id of taken) {
      await this.services.refused.delete(this.conversation.accountId, id)
      this.taken.delete(id)
    }
  }
}

const blank = (): Words => ({ ids: [crypto.randomUUID()], text: '', answers: null })

const isBlank = ({ text, answers }: Words) => text === '' && answers === null

/** What has returned goes behind the words in the field, one after the other. */
function withReturned({ draft, setAside }: AllWords): AllWords {
  const next = setAside.find((one) => one.kind === 'returned')
  if (!next || !fits(draft, next)) return { draft, setAside }
  return withReturned({ draft: join(draft, next), setAside: setAside.filter((one) => one !== next) })
}

/** There is room for both in one message, and they answer the same one. */
function fits(draft: Words, next: Words): boolean {
  if (isBlank(draft)) return true
  const isSameAnswer = (draft.answers ?? next.answers) === (next.answers ?? draft.answers)
  return isSameAnswer && join(draft, next).text.length <= longestText
}

const join = (draft: Words, next: Words): Words => {
  const written = [draft, next].filter(({ text }) => text !== '')
  return {
    ids: written.length > 0 ? written.flatMap(({ ids }) => ids) : draft.ids,
    text: written.map(({ text }) => text).join('\n'),
    answers: draft.answers ?? next.answers,
  }
}

const isGone = ({ ids }: Words, gone: ReadonlySet<string>) => ids.every((id) => gone.has(id))

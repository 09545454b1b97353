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
   * The database stores these ids together with the message that is made of the words, so that the words do not come
   * back as a draft. Joined texts have the ids of all parts. The id of a refused text is the key of its setting.
   */
  readonly ids: readonly string[]
  readonly text: string
  /** The server's id of the message to which the words reply; null if they are no reply. */
  readonly answers: string | null
}

/** The new text of an existing message that the user is editing, or whose edit was refused. */
interface EditWords extends Words {
  readonly kind: 'edit'
  readonly localId: number
}

/**
 * The text of a new message. `leaving`: the user has sent it, but the message is not stored yet. `returned`: it waits
 * until the input field has room, for example because it was refused or could not be stored.
 */
interface WaitingWords extends Words {
  readonly kind: 'leaving' | 'returned'
}

type SetAside = EditWords | WaitingWords

interface AllWords {
  /** The text of a new message. It is in the input field, or returns there when the open edit ends. */
  readonly draft: Words
  readonly setAside: readonly SetAside[]
}

/** Reads stored words. All texts but edits count as `returned`, even one that was `leaving`. */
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
 * The texts of a conversation that are not messages yet: the draft, edits and returned texts. They are stored until
 * they become messages or the user discards them, and they are encrypted, as messages are.
 */
export class ConversationWords {
  /** Emits after each change, even of a single character. */
  readonly changes = new Subject<void>()
  /** Emits whenever the input field is used, just before the change: for example, when the user types or sends. */
  readonly uses = new Subject<void>()
  private all: AllWords = { draft: blank(), setAside: [] }
  /** The ids of refused texts that were taken over. `RefusedTexts` deletes them once they are stored here. */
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

  /** Whether there are returned texts that are not in the input field yet. */
  get isWaiting(): boolean {
    return this.all.setAside.some(({ kind }) => kind === 'returned')
  }

  write(words: string): void {
    this.use({ draft: { ...this.draft, text: words } })
  }

  /** `messageId`: the server's id of the message to which the draft replies; null if it is no reply. */
  answer(messageId: string | null): void {
    this.use({ draft: { ...this.draft, answers: messageId } })
  }

  /** Sets the text of an edit. `words`: null removes the edit. */
  edit(localId: number, words: string | null): void {
    const edit = this.edits.find((one) => one.localId === localId) ?? { ...blank(), kind: 'edit', localId }
    const others = this.all.setAside.filter((one) => one !== edit)
    this.use({ setAside: words === null ? others : [{ ...edit, text: words }, ...others] })
  }

  /**
   * Turns the text of an edit into that of a new message, because the edited message was removed or the user has begun
   * to edit another one.
   */
  returnEdit(localId: number): void {
    const edit = this.edits.find((one) => one.localId === localId)
    if (!edit) return
    const others = this.all.setAside.filter((one) => one !== edit)
    const { draft, setAside } = withReturned({ draft: this.draft, setAside: [{ ...edit, kind: 'returned' }] })
    this.change({ draft, setAside: [...others, ...setAside] })
  }

  /** Takes the draft out of the input field to store it as a message. Must be followed by `remove` or `giveBack`. */
  send(words: string): Words {
    const leaving = { ...this.draft, kind: 'leaving', text: words } as const
    this.use({ draft: blank(), setAside: [...this.all.setAside, leaving] })
    return leaving
  }

  /** Removes the words with these ids, because they have become a message or were cleared. */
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

  /** Moves returned texts into the input field, as far as there is room. Must not be called while the user types. */
  fill(): void {
    const filled = withReturned(this.all)
    if (filled.draft !== this.draft) this.change(filled)
  }

  /**
   * Loads stored and refused texts. Returns what to tell the user about refused messages; null if there is nothing to
   * tell.
   */
  async restore(): Promise<TextKey | null> {
    const restore = () => this.load().then(() => this.takeRefused())
    const context = 'ConversationWords.restore'
    const restored = this.restoring.synchronized(() => this.services.guard.runAsync(restore, { context }))
    return valueOr(await restored, null)
  }

  /**
   * Returns the ids of the words that are cleared together with the conversation: all edits, because their texts must
   * not return as new messages; if the conversation is deleted, all words.
   */
  async idsToClear({ isDeleted }: { isDeleted: boolean }): Promise<readonly string[]> {
    await this.services.guard.runBoundary(this.load, 'ConversationWords.idsToClear')
    const cleared = isDeleted ? [this.draft, ...this.all.setAside] : this.edits
    return cleared.flatMap(({ ids }) => ids)
  }

  /**
   * Called when the user has signed the account out or deleted it, but not when the service has ended the sign-in.
   * Nothing is stored after this.
   */
  forget(): Promise<void> {
    this.isForgotten = true
    return this.saved()
  }

  async saved(): Promise<void> {
    await this.saving
  }

  /** Loads the stored words, once. Until that has succeeded, nothing is written over them. */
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
    // Collected before the wait. Otherwise, words that become a message meanwhile would be taken for new ones.
    const known = new Set([this.draft, ...this.all.setAside].flatMap(({ ids }) => ids))
    const found = await this.services.refused.getAll(this.conversation)
    const news = found.filter(({ id }) => !known.has(id))
    for (const { id } of found) this.taken.add(id)
    const returned = news.map(({ id, text: words, answers, editedId }): SetAside => {
      // The next refused edit of the same message will have the same `id`. The random id of `blank` tells them apart.
      const refused = { ids: [id, ...blank().ids], text: words, answers }
      return editedId === null
        ? { ...refused, kind: 'returned' }
        : { ...refused, kind: 'edit', localId: editedId }
    })
    if (found.length > 0) this.add(returned)
    return news.findLast(({ editedId }) => editedId === null)?.messageKey ?? null
  }

  /** Adds the words that were found, except for edits of messages that the user has begun to edit again. */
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

  /** Stores the words, one write after another: encryption takes a while, and the latest text must win. */
  private async save(): Promise<void> {
    try {
      await this.load()
      let saved: AllWords
      do {
        saved = this.all
        await this.store(saved)
      } while (saved !== this.all)
    } catch (error) {
      // The disk may be full for a while. This tries again even if the user types nothing more.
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
    // Texts that were sent come before the draft, because they were written earlier.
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

/** Appends the returned texts to the draft one after another, until one does not fit. */
function withReturned({ draft, setAside }: AllWords): AllWords {
  const next = setAside.find((one) => one.kind === 'returned')
  if (!next || !fits(draft, next)) return { draft, setAside }
  return withReturned({ draft: join(draft, next), setAside: setAside.filter((one) => one !== next) })
}

/** Whether both texts fit into one message, and do not reply to different ones. */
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

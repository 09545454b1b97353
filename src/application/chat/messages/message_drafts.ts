import { filter, map, type Observable, Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import { valueOr } from '@/core/errors/result'
import { list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { TextKey } from '@/core/texts/text_table'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { longestText } from '@/domain/chat/messages/longest_text'
import { sentDraftSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { RefusedTexts } from './refused_texts'

interface Draft {
  /** Noted with the message that is made of it, so nobody finds a text in the field that was sent. */
  readonly id: string
  readonly text: string
  /** The server's id of the message that it answers. */
  readonly answers: string | null
}

interface StoredDraft extends Draft {
  /** The keys of refused texts whose words stand in this one. They may still wait to be deleted. */
  readonly refused: readonly string[]
}

const readDraft = object<StoredDraft>((field) => ({
  id: field('id', text),
  text: field('text', text),
  answers: field('answers', text, null),
  refused: field('refused', list(text), []),
}))

interface UnsavedDraft extends StoredDraft {
  readonly accountId: string
}

/**
 * Texts that were typed and not sent, or sent in vain. They are as secret as messages, which the device stores sealed
 * too.
 */
export class MessageDrafts {
  /** The latest of each conversation. One that is being sent has no text any more. */
  private readonly known = new Map<string, Draft>()
  /** Each stored draft is read once. What is typed before that is stored with it, not over it. */
  private readonly readings = new Map<string, Promise<void>>()
  private readonly taken = new Set<string>()
  private readonly returned = new Subject<string>()
  private readonly unsaved = new Map<string, UnsavedDraft>()
  private isSaving = false

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly settings: Pick<UserSettingRepository, 'get'>,
    private readonly refused: Pick<RefusedTexts, 'getAll' | 'delete'>,
    private readonly guard: Guard,
  ) {}

  /** The draft whenever it was read, or words have returned to it. What its user types is not told. */
  watch(conversation: Conversation): Observable<string> {
    const key = keyOf(conversation)
    return this.returned.pipe(
      filter((one) => one === key),
      map(() => this.known.get(key)?.text ?? ''),
    )
  }

  keep(conversation: Conversation, words: string, answers: string | null = null): void {
    const before = this.known.get(keyOf(conversation))
    if (before?.text !== words || before.answers !== answers) this.change(conversation, words, { answers })
  }

  /** What the draft answers, once it was read. */
  answered(conversation: Conversation): string | null {
    return this.known.get(keyOf(conversation))?.answers ?? null
  }

  /**
   * The text is about to be a message. Until then it stands nowhere else, so it stays stored. Answers its name, which is
   * to be stored with the message.
   */
  beginSending(conversation: Conversation): string {
    const key = keyOf(conversation)
    const id = this.known.get(key)?.id ?? crypto.randomUUID()
    this.known.set(key, { id, text: '', answers: null })
    return id
  }

  /** The words could not be stored as a message. */
  giveBack(conversation: Conversation, words: string): void {
    const key = keyOf(conversation)
    this.change(conversation, join(this.known.get(key)?.text, words))
    this.returned.next(key)
  }

  /**
   * Brings back the stored draft, and behind it the words of refused messages. Answers what their user is to be told of
   * the last one.
   */
  async restore(conversation: Conversation): Promise<TextKey | null> {
    const key = keyOf(conversation)
    const reading = this.readings.get(key) ?? this.readStored(conversation)
    this.readings.set(key, reading)
    await reading
    const context = 'MessageDrafts.restore'
    const found = await this.guard.runAsync(() => this.refused.getAll(conversation), { context })
    let words = this.known.get(key)?.text ?? ''
    const keys: string[] = []
    let messageKey: TextKey | null = null
    for (const refused of valueOr(found, [])) {
      if (refused.edited || this.taken.has(refused.key)) continue
      const longer = join(words, refused.text)
      // What finds no room waits until the draft has been sent.
      if (words !== '' && longer.length > longestText) break
      words = longer
      keys.push(refused.key)
      messageKey = refused.messageKey
    }
    for (const one of keys) this.taken.add(one)
    if (keys.length > 0) this.change(conversation, words, { refused: keys })
    this.returned.next(key)
    return messageKey
  }

  /** A message was stored: perhaps the draft is not needed any more. */
  async settle(conversation: Conversation): Promise<void> {
    const key = keyOf(conversation)
    const sent = await this.lastSent(conversation)
    const draft = this.known.get(key)
    if (draft?.text === '' && draft.id === sent) this.store(conversation, draft)
  }

  /** The conversation is deleted, and its unsent words with it. */
  async forget(conversation: Conversation): Promise<void> {
    await this.restore(conversation)
    this.keep(conversation, '')
    this.returned.next(keyOf(conversation))
    // What had no room in the draft.
    for (const { key } of await this.refused.getAll(conversation))
      await this.refused.delete(conversation.accountId, key)
  }

  async forgetAccount(accountId: string): Promise<void> {
    const prefix = prefixOf(accountId)
    for (const drafts of [this.known, this.readings, this.unsaved])
      for (const key of [...drafts.keys()]) if (key.startsWith(prefix)) drafts.delete(key)
    const forget = async () => this.storage.delete(...(await this.storage.keys(prefix)))
    await this.guard.runBoundary(forget, 'MessageDrafts.forgetAccount')
  }

  private async readStored(conversation: Conversation): Promise<void> {
    const read = await this.guard.runAsync(() => this.read(conversation), { context: 'MessageDrafts.read' })
    const stored = valueOr(read, null)
    if (!stored) return
    for (const one of stored.refused) this.taken.add(one)
    const key = keyOf(conversation)
    const typed = this.known.get(key)
    if (!typed?.text) this.known.set(key, stored)
    const { text: words, answers, refused } = stored
    const isSettled = words !== '' && refused.length === 0
    // Also what was sent meanwhile may be about to be stored over it.
    if (typed || !isSettled)
      this.change(conversation, join(words, typed?.text), { answers: typed?.answers ?? answers, refused })
  }

  private async read(conversation: Conversation): Promise<StoredDraft | null> {
    const key = keyOf(conversation)
    const stored = (await this.storage.readIntact([key]))[key]
    if (!stored) return null
    // Earlier versions stored the text alone.
    const draft = parseJson(stored, orNull(readDraft)) ?? { id: '', text: stored, answers: null, refused: [] }
    // The application has ended when the message was stored, and its draft not forgotten yet.
    return draft.id === (await this.lastSent(conversation)) ? { ...draft, text: '' } : draft
  }

  private async lastSent({ accountId, peerId }: Conversation): Promise<string | null> {
    const setting = await this.settings.get({ accountId, key: sentDraftSettingKey(peerId) })
    return valueOr(setting, null)?.value ?? null
  }

  private change(
    conversation: Conversation,
    words: string,
    { answers, refused }: Partial<Pick<StoredDraft, 'answers' | 'refused'>> = {},
  ): void {
    const key = keyOf(conversation)
    const before = this.known.get(key)
    const draft = {
      id: before?.text ? before.id : crypto.randomUUID(),
      text: words,
      answers: answers === undefined ? (before?.answers ?? null) : answers,
    }
    this.known.set(key, draft)
    this.store(conversation, draft, refused)
  }

  private store({ accountId, peerId }: Conversation, draft: Draft, refused: readonly string[] = []): void {
    const key = keyOf({ accountId, peerId })
    const waiting = this.unsaved.get(key)?.refused ?? []
    this.unsaved.set(key, { accountId, ...draft, refused: [...waiting, ...refused] })
    if (!this.isSaving) void this.save()
  }

  /** One write after the other: sealing takes its time, and the last text must win. */
  private async save(): Promise<void> {
    this.isSaving = true
    while (this.unsaved.size > 0) {
      await Promise.all([...this.unsaved.keys()].map((key) => this.readings.get(key)))
      const drafts = [...this.unsaved]
      this.unsaved.clear()
      await this.guard.runBoundary(() => this.saveAll(drafts), 'MessageDrafts.save')
    }
    this.isSaving = false
  }

  private async saveAll(drafts: readonly [key: string, draft: UnsavedDraft][]): Promise<void> {
    const entries = drafts.map(([key, { id, text, answers, refused }]) => {
      return [
        key,
        text === '' ? null : JSON.stringify({ id, text, ...(answers !== null && { answers }), refused }),
      ]
    })
    await this.storage.writeAll(Object.fromEntries(entries))
    for (const [, { accountId, refused }] of drafts)
      for (const key of refused) await this.refused.delete(accountId, key)
  }
}

const prefixOf = (accountId: string) => `draft/${accountId}/`
const keyOf = ({ accountId, peerId }: Conversation) => `${prefixOf(accountId)}${peerId}`

const join = (...texts: (string | undefined)[]) => texts.filter(Boolean).join('\n')

import type { Guard } from '@/core/errors/guard'
import { valueOr } from '@/core/errors/result'
import { object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { sentDraftSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

interface Draft {
  /** Noted with the message that is made of it, so nobody finds a text in the field that was sent. */
  readonly id: string
  readonly text: string
}

const readDraft = object<Draft>((field) => ({ id: field('id', text), text: field('text', text) }))

/** Texts that were typed and not sent. They are as secret as messages, which the device stores sealed too. */
export class MessageDrafts {
  /** The latest of each conversation. One that is being sent has no text any more. */
  private readonly known = new Map<string, Draft>()
  private readonly unsaved = new Map<string, string | null>()
  private isSaving = false

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly settings: Pick<UserSettingRepository, 'get'>,
    private readonly guard: Guard,
  ) {}

  async get(conversation: Conversation): Promise<string> {
    const key = keyOf(conversation)
    const stored = await this.guard.runAsync(() => this.read(conversation), { context: 'MessageDrafts.get' })
    // What was typed meanwhile is newer.
    return this.known.get(key)?.text ?? (stored.ok ? stored.value : '')
  }

  keep(conversation: Conversation, words: string): void {
    const key = keyOf(conversation)
    const before = this.known.get(key)
    if (before?.text === words) return
    const draft = { id: before?.text ? before.id : crypto.randomUUID(), text: words }
    this.known.set(key, draft)
    this.store(key, words === '' ? null : JSON.stringify(draft))
  }

  /**
   * The text is about to be a message. Until then it stands nowhere else, so it stays stored. Answers its name, which is
   * to be stored with the message.
   */
  beginSending(conversation: Conversation): string {
    const key = keyOf(conversation)
    const id = this.known.get(key)?.id ?? crypto.randomUUID()
    this.known.set(key, { id, text: '' })
    return id
  }

  /** A message was stored: perhaps the draft is not needed any more. */
  async settle(conversation: Conversation): Promise<void> {
    const key = keyOf(conversation)
    const sent = await this.lastSent(conversation)
    const draft = this.known.get(key)
    if (draft?.text === '' && draft.id === sent) this.store(key, null)
  }

  async forgetAccount(accountId: string): Promise<void> {
    const isOfAccount = (key: string) => key.startsWith(prefixOf(accountId))
    for (const key of [...this.known.keys()].filter(isOfAccount)) {
      this.known.delete(key)
      this.unsaved.delete(key)
    }
    const forget = async () => this.storage.delete(...(await this.storage.keys(prefixOf(accountId))))
    await this.guard.runBoundary(forget, 'MessageDrafts.forgetAccount')
  }

  private async read(conversation: Conversation): Promise<string> {
    const key = keyOf(conversation)
    const stored = (await this.storage.readIntact([key]))[key] ?? ''
    // Earlier versions stored the text alone.
    const draft = parseJson(stored, orNull(readDraft)) ?? { id: null, text: stored }
    if (draft.id === null || draft.id !== (await this.lastSent(conversation))) return draft.text
    // The application has ended when the message was stored, and its draft not forgotten yet.
    if (!this.known.has(key)) this.store(key, null)
    return ''
  }

  private async lastSent({ accountId, peerId }: Conversation): Promise<string | null> {
    const setting = await this.settings.get({ accountId, key: sentDraftSettingKey(peerId) })
    return valueOr(setting, null)?.value ?? null
  }

  private store(key: string, draft: string | null): void {
    this.unsaved.set(key, draft)
    if (!this.isSaving) void this.save()
  }

  /** One write after the other: sealing takes its time, and the last text must win. */
  private async save(): Promise<void> {
    this.isSaving = true
    while (this.unsaved.size > 0) {
      const entries = Object.fromEntries(this.unsaved)
      this.unsaved.clear()
      await this.guard.runBoundary(() => this.storage.writeAll(entries), 'MessageDrafts.save')
    }
    this.isSaving = false
  }
}

const prefixOf = (accountId: string) => `draft/${accountId}/`
const keyOf = ({ accountId, peerId }: Conversation) => `${prefixOf(accountId)}${peerId}`

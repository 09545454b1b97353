import type { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { DecryptMessageListUseCase } from '../encryption/decrypt_message_list_use_case'

/** Texts that were typed and not sent. They are as secret as messages, which the device stores sealed too. */
export class MessageDrafts {
  private readonly known = new Map<string, string>()
  private readonly unsaved = new Map<string, string>()
  private isSaving = false

  constructor(
    private readonly storage: Pick<SecureStorage, 'readIntact' | 'writeAll' | 'keys' | 'delete'>,
    private readonly messages: Pick<PrivateMessageRepository, 'getMessages'>,
    private readonly decryption: Pick<DecryptMessageListUseCase, 'call'>,
    private readonly guard: Guard,
  ) {}

  async get(conversation: Conversation): Promise<string> {
    const key = keyOf(conversation)
    const stored = await this.guard.runAsync(() => this.read(conversation), { context: 'MessageDrafts.get' })
    // What was typed meanwhile is newer.
    return this.known.get(key) ?? (stored.ok ? stored.value : '')
  }

  keep(conversation: Conversation, text: string): void {
    const key = keyOf(conversation)
    if (this.known.get(key) === text) return
    this.known.set(key, text)
    this.store(key, text)
  }

  /** The text is about to be a message. Until then it stands nowhere else, so it stays stored. */
  beginSending(conversation: Conversation): void {
    this.known.set(keyOf(conversation), '')
  }

  /** What was sent last is stored as a message. */
  settle(conversation: Conversation): void {
    const key = keyOf(conversation)
    if (this.known.get(key) === '') this.store(key, '')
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
    const text = (await this.storage.readIntact([key]))[key] ?? ''
    if (text === '' || !(await this.isSent(conversation, text))) return text
    if (!this.known.has(key)) this.keep(conversation, '')
    return ''
  }

  /** The application can have ended when the message was stored, and its draft not forgotten yet. */
  private async isSent(conversation: Conversation, text: string): Promise<boolean> {
    const messages = await this.messages.getMessages(conversation)
    const last = messages.find(({ senderId }) => senderId === conversation.accountId)
    const [opened] = last ? await this.decryption.call([last], { localOnly: true }) : []
    return opened?.message.payload.content === text.trim()
  }

  private store(key: string, text: string): void {
    this.unsaved.set(key, text)
    if (!this.isSaving) void this.save()
  }

  /** One write after the other: sealing takes its time, and the last text must win. */
  private async save(): Promise<void> {
    this.isSaving = true
    while (this.unsaved.size > 0) {
      const entries = Object.fromEntries([...this.unsaved].map(([key, text]) => [key, text || null]))
      this.unsaved.clear()
      await this.guard.runBoundary(() => this.storage.writeAll(entries), 'MessageDrafts.save')
    }
    this.isSaving = false
  }
}

const prefixOf = (accountId: string) => `draft/${accountId}/`
const keyOf = ({ accountId, peerId }: Conversation) => `${prefixOf(accountId)}${peerId}`

import { filter } from 'rxjs'
import { mapResult, type Result, success, valueOr } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { ChatMutationFailedEvent } from '@/domain/chat/chats/chat_mutation_events'
import { chatScrollOffsetSettingKey, privateChatTtlSettingKey } from '@/domain/settings/user_setting_keys'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** How long new messages live; null for a setting that says nothing of use. */
export function readTtl(value: string | undefined): number | null {
  return value !== undefined && /^\s*\+?\d+\s*$/.test(value) && Number(value) > 0 ? Number(value) : null
}

export function readScrollOffset(value: string | undefined): number | null {
  const offset = value === undefined || value.trim() === '' ? Number.NaN : Number(value)
  return Number.isFinite(offset) && offset >= 0 ? offset : null
}

/** What is kept of a conversation besides its messages: their timer, and where its user has left it. */
export class ChatSettings {
  private scrollOffset: number | null = null
  /** What was read, or what the user has set since. */
  private ttl: Promise<Result<number | null>> | null = null

  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'settings'>,
  ) {
    chat.own(() => this.saveScrollOffset())
  }

  async load(): Promise<void> {
    const { peerId } = this.chat.conversation
    const [, offset] = await Promise.all([this.timer(), this.read(chatScrollOffsetSettingKey(peerId))])
    this.chat.patch({ restoredScrollOffset: readScrollOffset(valueOr(offset, undefined)) })
  }

  /**
   * How long a message lives that is sent now. Every message waits for this: one that left without its timer would
   * stay for ever.
   */
  readonly timer = async (): Promise<Result<number | null>> => {
    const reading = this.ttl ?? this.readTimer()
    this.ttl = reading
    const ttl = await reading
    if (this.ttl !== reading) return this.timer()
    if (ttl.ok) this.chat.patch({ settings: { ttlSeconds: ttl.value } })
    else this.ttl = null
    return ttl
  }

  readonly setTtl = async (ttlSeconds: number | null): Promise<void> => {
    this.ttl = Promise.resolve(success(ttlSeconds))
    this.chat.patch({ settings: { ttlSeconds } })
    const saved = await this.write(
      privateChatTtlSettingKey(this.chat.conversation.peerId),
      ttlSeconds === null ? null : String(ttlSeconds),
    )
    if (!saved.ok) this.chat.tell(saved.failure)
  }

  keepScrollOffset(offset: number): void {
    if (Number.isFinite(offset)) this.scrollOffset = Math.max(0, offset)
  }

  private saveScrollOffset(): void {
    const { scrollOffset } = this
    const { restoredScrollOffset } = this.chat.state
    if (scrollOffset === null || scrollOffset === restoredScrollOffset) return
    const key = chatScrollOffsetSettingKey(this.chat.conversation.peerId)
    // Nobody is left to be told when that fails.
    void this.write(key, scrollOffset.toFixed(2))
  }

  private async readTimer(): Promise<Result<number | null>> {
    return mapResult(await this.read(privateChatTtlSettingKey(this.chat.conversation.peerId)), readTtl)
  }

  private async read(key: string): Promise<Result<string | undefined>> {
    const { accountId } = this.chat.conversation
    return mapResult(await this.services.settings.get({ accountId, key }), (setting) => setting?.value)
  }

  private write(key: string, value: string | null): Promise<Result<void>> {
    const { accountId } = this.chat.conversation
    const { settings } = this.services
    return value === null ? settings.delete({ accountId, key }) : settings.upsert({ accountId, key, value })
  }
}

const refusals: ReadonlyMap<string, TextKey> = new Map([
  ['revision_conflict', 'chat.error.revision_conflict'],
  ['message_deleted', 'chat.error.message_deleted'],
  ['not_editable', 'chat.error.not_editable'],
])

/** The service can refuse an edit or a deletion long after it was made here. */
export function followRefusedChanges(chat: ChatContext, { events }: Pick<ChatServices, 'events'>): void {
  const { accountId, peerId } = chat.conversation
  const refused = events
    .on(ChatMutationFailedEvent)
    .pipe(filter(({ forUserId, peerUserId }) => forUserId === accountId && peerUserId === peerId))
  chat.own(
    refused.subscribe(({ code }) =>
      chat.tell({ messageKey: refusals.get(code) ?? 'chat.error.change_failed' }),
    ),
  )
}

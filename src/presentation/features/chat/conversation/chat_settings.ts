import { filter } from 'rxjs'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { ChatMutationFailedEvent } from '@/domain/chat/chats/chat_mutation_events'
import { privateChatTtlSettingKey } from '@/domain/settings/user_setting_keys'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** How long new messages live; null for a setting that says nothing of use. */
export function readTtl(value: string | undefined): number | null {
  return value !== undefined && /^\s*\+?\d+\s*$/.test(value) && Number(value) > 0 ? Number(value) : null
}

/** The timer of a conversation's new messages. */
export class ChatSettings {
  /** What was read, or what the user has set since. */
  private ttl: Promise<Result<number | null>> | null = null
  /** What was chosen last is what stays. */
  private readonly saving = new AsyncMutex()

  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'settings'>,
  ) {}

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
    const { settings } = this.services
    const saved = await this.saving.synchronized(() =>
      ttlSeconds === null
        ? settings.delete(this.key)
        : settings.upsert({ ...this.key, value: String(ttlSeconds) }),
    )
    if (!saved.ok) this.chat.tell(saved.failure)
  }

  private async readTimer(): Promise<Result<number | null>> {
    return mapResult(await this.services.settings.get(this.key), (setting) => readTtl(setting?.value))
  }

  private get key() {
    const { accountId, peerId } = this.chat.conversation
    return { accountId, key: privateChatTtlSettingKey(peerId) }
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

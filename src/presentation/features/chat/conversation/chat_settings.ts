import { mapResult, type Result, success } from '@/core/errors/result'
import { privateChatTtlSettingKey } from '@/domain/settings/user_setting_keys'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** Parses the stored timer of new messages, in seconds. Returns null if it is missing or invalid. */
export function readTtl(value: string | undefined): number | null {
  return value !== undefined && /^\s*\+?\d+\s*$/.test(value) && Number(value) > 0 ? Number(value) : null
}

/** The timer of a conversation's new messages. */
export class ChatSettings {
  /** The stored timer, or the one that the user has set since; null if it has to be read. */
  private ttl: Promise<Result<number | null>> | null = null
  /** Saves one choice after the other, so that the last one wins. */
  private readonly saving = new AsyncMutex()

  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'settings'>,
  ) {}

  /**
   * Returns the timer for a message that is sent now, in seconds. Every message waits for it, because a message sent
   * without its timer would never disappear.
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

import { valueOr } from '@/core/errors/result'
import { integer, number, object, parseJson } from '@/core/json/json_reader'
import { chatScrollOffsetSettingKey } from '@/domain/settings/user_setting_keys'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ReadingPlace } from './reading_place'

const readPlace = object<ReadingPlace>((field) => ({
  localId: field('localId', integer),
  hidden: field('hidden', number),
}))

/** Milliseconds between two saves: scrolling passes many places, but the application can be closed at any time. */
const rest = 500

/**
 * Stores where the user is reading, so that the chat opens there the next time. Nothing is stored at the newest
 * message.
 */
export class KeptPlace {
  private kept: ReadingPlace | null = null
  private saving: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'settings'>,
  ) {
    chat.own(() => this.saving && this.save())
  }

  async read(): Promise<ReadingPlace | null> {
    const setting = valueOr(await this.services.settings.get(this.key), null)
    try {
      this.kept = setting && parseJson(setting.value, readPlace)
    } catch {
      // Unreadable, for example written by an earlier version: the chat opens at its newest message.
    }
    return this.kept
  }

  readonly keep = (place: ReadingPlace | null): void => {
    if (place?.localId === this.kept?.localId && place?.hidden === this.kept?.hidden) return
    this.kept = place
    this.saving ??= setTimeout(() => this.save(), rest)
  }

  private get key() {
    const { accountId, peerId } = this.chat.conversation
    return { accountId, key: chatScrollOffsetSettingKey(peerId) }
  }

  private save(): void {
    clearTimeout(this.saving)
    this.saving = undefined
    const { settings } = this.services
    // Nobody needs to be told when that fails.
    if (this.kept) void settings.upsert({ ...this.key, value: JSON.stringify(this.kept) })
    else void settings.delete(this.key)
  }
}

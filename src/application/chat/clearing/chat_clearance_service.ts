import { mapResult, type Result } from '@/core/errors/result'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { UserSetting } from '@/domain/settings/user_setting'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

/**
 * A conversation that an earlier version of the application has cleared. Messages sent before `clearedAtMillis` count
 * as cleared, though they may still be stored.
 */
export interface ChatClearance extends Conversation {
  /** In milliseconds since the epoch. */
  readonly clearedAtMillis: number
}

const keyPrefix = chatLastClearedAtSettingKey('')

export class ChatClearanceService {
  constructor(private readonly settings: Pick<UserSettingRepository, 'get' | 'getByKeyPrefix'>) {}

  async getLastClearedAtMillis({ accountId, peerId }: Conversation): Promise<Result<number | null>> {
    const setting = await this.settings.get({ accountId, key: chatLastClearedAtSettingKey(peerId) })
    return mapResult(setting, (stored) => stored && (readClearance(stored)?.clearedAtMillis ?? null))
  }

  /** Returns the cleared conversations of all accounts. */
  async getAllClearedChats(): Promise<Result<ChatClearance[]>> {
    const settings = await this.settings.getByKeyPrefix(keyPrefix)
    return mapResult(settings, (stored) =>
      stored.map(readClearance).filter((clearance) => clearance !== null),
    )
  }
}

function readClearance({ accountId, key, value }: UserSetting): ChatClearance | null {
  const peerId = key.slice(keyPrefix.length)
  // The search for the prefix uses SQL's LIKE, for which "_" stands for any character. So it can find other keys, too.
  const isClearance = key.startsWith(keyPrefix) && peerId !== '' && /^\s*[+-]?\d+\s*$/.test(value)
  return isClearance ? { accountId, peerId, clearedAtMillis: Number(value) } : null
}

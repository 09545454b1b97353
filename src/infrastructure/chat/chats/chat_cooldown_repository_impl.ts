import { ChatCooldownRepository } from '@/domain/chat/chats/chat_cooldown_repository'
import type { ChatQuotaGroup } from '@/domain/chat/chats/chat_quota_group'
import type { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'

const keyOf = (group: ChatQuotaGroup) => `chat.admission.${group}`

export class ChatCooldownRepositoryImpl extends ChatCooldownRepository {
  constructor(private readonly settings: UserSettingDao) {
    super()
  }

  async notBefore(accountId: string, group: ChatQuotaGroup): Promise<number> {
    const setting = await this.settings.findByUserIdAndKey(accountId, keyOf(group))
    return setting && /^\d+$/.test(setting.value) ? Number(setting.value) : 0
  }

  extend(accountId: string, group: ChatQuotaGroup, deadline: number): Promise<void> {
    return this.settings.extendDeadline(accountId, keyOf(group), deadline)
  }
}

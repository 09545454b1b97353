import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { wait } from '@/platform/promises/wait'
import type { ChatClearance, ChatClearanceService } from './chat_clearance_service'

const fullBatch = 1000
/** Between two batches, so that the user does not wait long for the database. */
const pauseMillis = 50

/**
 * Deletes the messages of conversations that earlier versions have cleared. If it is interrupted, the rest is deleted
 * at the next start.
 */
export class MessageGarbageCollectorService {
  constructor(
    private readonly clearances: Pick<ChatClearanceService, 'getAllClearedChats'>,
    private readonly messages: Pick<PrivateMessageRepository, 'deleteMessagesBeforeForChat'>,
    private readonly chats: Pick<ChatRepository, 'refreshPreview'>,
    private readonly settings: Pick<UserSettingRepository, 'delete'>,
  ) {}

  async runForAllClearedChats(): Promise<void> {
    const cleared = await this.clearances.getAllClearedChats()
    // If the cleared chats could not be read, the repository has already reported the error.
    for (const clearance of cleared.ok ? cleared.value : []) await this.runForChat(clearance)
  }

  private async runForChat({ clearedAtMillis, ...conversation }: ChatClearance): Promise<void> {
    const deleteBatch = () => this.messages.deleteMessagesBeforeForChat(conversation, clearedAtMillis)
    while ((await deleteBatch()) >= fullBatch) {
      await wait(pauseMillis)
    }
    await this.chats.refreshPreview(conversation)
    const { accountId, peerId } = conversation
    await this.settings.delete({ accountId, key: chatLastClearedAtSettingKey(peerId) })
  }
}

import type { Conversation } from '@/domain/chat/chats/conversation'
import { goneWordsSettingKey, refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/**
 * How many ids of earlier texts are kept. An id is needed only until `ConversationWords` is stored without its text.
 */
const remembered = 20

/**
 * Notes which unsent texts are gone, in the same transaction as the change to the messages. `ConversationWords` stores
 * the texts.
 */
export class UnsentWordsDao {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  /** Notes texts that became a message or were cleared. Deletes refused texts among them. */
  async noteGone({ accountId, peerId }: Conversation, ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return
    const key = goneWordsSettingKey(peerId)
    const before = (await this.records.getText(accountId, key))?.split(' ') ?? []
    await this.records.putText(accountId, key, [...ids, ...before.slice(0, remembered)].join(' '))
    await this.records.delete(accountId, ...ids)
  }

  async forgetRefused({ accountId, peerId }: Conversation): Promise<void> {
    await this.database.run('DELETE FROM user_settings WHERE user_account_id=? AND instr(setting_key,?)=1', [
      accountId,
      refusedTextKeyPrefix(peerId),
    ])
  }
}

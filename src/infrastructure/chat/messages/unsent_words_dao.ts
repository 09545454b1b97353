import type { Conversation } from '@/domain/chat/chats/conversation'
import { goneWordsSettingKey, refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/** Many more than can leave before the device has noted that the first of them is a message. */
const remembered = 20

/** What becomes of unsent words together with messages. They themselves are kept sealed elsewhere. */
export class UnsentWordsDao {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  /** They are a message by now, or went with their conversation. Refused texts among them wait no more. */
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

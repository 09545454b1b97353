import { NotificationReceipts } from '@/domain/notifications/notification_receipts'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { deviceTime } from '@/platform/calendar/device_time'

const threeDays = 259_200_000

export class NotificationReceiptsImpl extends NotificationReceipts {
  constructor(private readonly database: AppDatabase) {
    super()
  }

  claimDisplay(accountId: string, eventId: string): Promise<boolean> {
    const now = deviceTime().getTime()
    return this.database.transaction(async () => {
      await this.database.run('DELETE FROM push_receipts WHERE created_at<?', [now - threeDays])
      const receipt = { account_id: accountId, event_id: eventId, created_at: now }
      return (await this.database.insertIfAbsent('push_receipts', receipt)) !== null
    })
  }

  async hasMessage(accountId: string, messageId: string): Promise<boolean> {
    const found = await this.database.first(
      'SELECT 1 FROM private_messages WHERE user_account_id=? AND message_id=?',
      [accountId, messageId],
    )
    return found !== null
  }

  /**
   * Returns the names of people with whom accounts of this device have chats, by the user's id. Deleted users are left
   * out.
   */
  async namesInChats(): Promise<ReadonlyMap<string, string>> {
    const people = await this.database.all<{ user_id: string; name: string }>(
      `SELECT DISTINCT user_id, user_profiles.name FROM user_profiles JOIN chats ON peer_id=user_id
       WHERE is_deleted=0 AND TRIM(user_profiles.name)<>''`,
    )
    return new Map(people.map(({ user_id, name }) => [user_id, name.trim()]))
  }
}

import { object, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { UnreadMessage } from '@/domain/chat/messages/private_message_repository'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { hiddenMessageSql, messageOfRow } from '../controls/hidden_messages'

const excludedKey = (peerId: string) => `chat.unreadExcluded.${peerId}`
const readBoundary = object((field) => field('throughId', text))

/** Selects the peer's messages (?2) that count as unread for the account (?1) at the time ?3, the oldest first. */
const unreadMessages = `
  SELECT id,message_id FROM private_messages WHERE user_account_id=?1 AND sender_id=?2 AND receiver_id=?1
    AND seen_at IS NULL AND ttl_seconds IS NULL AND type IN (0,1,2,4)
    AND message_id IS NOT NULL AND server_order_key IS NOT NULL
    AND NOT EXISTS (SELECT 1 FROM ordinary_history_unread_exclusion history
      WHERE history.local_id=private_messages.id)
    AND (expires_at IS NULL OR expires_at>?3)
    AND sent_at>=COALESCE((SELECT CAST(value AS INTEGER) FROM user_settings
      WHERE user_account_id=?1 AND setting_key=?4),0)
    AND (?5 IS NULL OR server_order_key>?5)
    AND (?6 IS NULL OR sent_at>=?6)
    AND NOT ${hiddenMessageSql(messageOfRow)}
  ORDER BY server_order_key`

/** Counts the messages of a conversation that the user has not seen yet, by the messages on this device alone. */
export class LocalUnreadProjection {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  /**
   * Returns at most 100. Leaves out timed messages, those that were fetched with the history instead of delivered, and
   * those that were sent before `clearedAfterMillis`. Times are milliseconds since the epoch.
   */
  async count(
    conversation: Conversation,
    now: number,
    clearedAfterMillis: number | null = null,
  ): Promise<number> {
    const unread = await this.database.first<{ count: number }>(
      `SELECT COUNT(*) AS count FROM (${unreadMessages} LIMIT 100)`,
      await this.valuesOf(conversation, now, clearedAfterMillis),
    )
    return unread?.count ?? 0
  }

  /** Returns the oldest message that `count` counts. */
  async first(conversation: Conversation, now: number): Promise<UnreadMessage | null> {
    return this.database.first<UnreadMessage>(
      `SELECT id AS localId,message_id AS messageId FROM (${unreadMessages} LIMIT 1)`,
      await this.valuesOf(conversation, now),
    )
  }

  /** Returns the message up to which nothing counts as unread. It only moves forward. */
  boundary({ accountId, peerId }: Conversation): Promise<string | null> {
    return this.records.get(accountId, excludedKey(peerId), readBoundary)
  }

  async excludeThrough(conversation: Conversation, messageId: string, now: number): Promise<void> {
    const position = MessagePosition.key(messageId)
    const boundary = await this.boundary(conversation)
    if (boundary && MessagePosition.compareKeys(MessagePosition.key(boundary), position) >= 0) return
    await this.records.put(conversation.accountId, excludedKey(conversation.peerId), { throughId: messageId })
    await this.refresh(conversation, now)
  }

  /** Updates the unread count of the stored chat. */
  async refresh(conversation: Conversation, now: number): Promise<void> {
    const { accountId, peerId } = conversation
    await this.database.run(
      `UPDATE chats SET unread_message_count=?1,projection_version=projection_version+1
       WHERE user_account_id=?2 AND peer_id=?3 AND unread_message_count<>?1`,
      [await this.count(conversation, now), accountId, peerId],
    )
  }

  private async valuesOf(conversation: Conversation, now: number, clearedAfterMillis: number | null = null) {
    const { accountId, peerId } = conversation
    const boundary = await this.boundary(conversation)
    const position = boundary === null ? null : MessagePosition.key(boundary)
    return [accountId, peerId, now, chatLastClearedAtSettingKey(peerId), position, clearedAfterMillis]
  }
}

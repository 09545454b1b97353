import { text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ConversationFacts } from '@/domain/chat/chats/merge_chat'
import { coversHistory, readConversationSyncState } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { AccountRecords, readRecord } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { coverageKey, ordinaryHeadKey } from '../history/conversation_sync_dao'

/** Reads and stores what `mergeChat` needs besides the chat and its newest message. */
export class ConversationFactsDao {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  async gather(conversation: Conversation, now: number): Promise<ConversationFacts> {
    const { accountId, peerId } = conversation
    const ordinaryHead = await this.records.getText(accountId, ordinaryHeadKey(peerId))
    const coverage = await this.records.get(accountId, coverageKey(peerId), readConversationSyncState)
    return {
      unreadMessageCount: await new LocalUnreadProjection(this.database).count(conversation, now),
      latestIncomingId: await this.newestOrdinary(accountId, peerId, accountId),
      latestOutgoingId: await this.newestOrdinary(accountId, accountId, peerId),
      deliveredThroughId: await new OrdinaryDeliveryDao(this.database).knownFrontier(conversation),
      ordinaryHead: ordinaryHead === null ? undefined : readRecord(ordinaryHead, text),
      coversHistory: (messageId) =>
        coverage !== null && !coverage.hasMoreNewer && coversHistory(coverage, messageId),
    }
  }

  async saveOrdinaryHead({ accountId, peerId }: Conversation, messageId: string | null): Promise<void> {
    await this.records.putText(accountId, ordinaryHeadKey(peerId), JSON.stringify(messageId))
  }

  private async newestOrdinary(
    accountId: string,
    senderId: string,
    receiverId: string,
  ): Promise<string | null> {
    const newest = await this.database.first<{ message_id: string }>(
      `SELECT message_id FROM private_messages WHERE user_account_id=? AND sender_id=? AND receiver_id=?
         AND message_id IS NOT NULL AND server_order_key IS NOT NULL AND ttl_seconds IS NULL
       ORDER BY server_order_key DESC LIMIT 1`,
      [accountId, senderId, receiverId],
    )
    return orderedId(newest?.message_id)
  }
}

/**
 * Returns null for a damaged id. Such an id has no position in the conversation, and would make every update of the
 * chat fail.
 */
export function orderedId(messageId: string | null | undefined): string | null {
  return messageId && MessagePosition.keyOrNull(messageId) ? messageId : null
}

import { text } from '@/core/json/json_reader'
import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { coversHistory, readConversationSyncState } from '@/domain/entities/history/conversation_sync_state'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { ConversationFacts, Recovery } from '@/domain/services/chat/chat_news'
import { mergeChat } from '@/domain/services/chat/merge_chat'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { toChat, toChatRow } from '@/infrastructure/mappers/chat_mapper'
import { toPrivateMessage } from '@/infrastructure/mappers/private_message_mapper'
import type { AppDatabase } from '../../app_database'
import type { ChatRow } from '../../tables/chats'
import type { PrivateMessageRow } from '../../tables/private_messages'
import { AccountRecords, readRecord } from '../account_records'
import { ChatControlDao } from '../chat_controls/chat_control_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { coverageKey, ordinaryHeadKey } from '../history/conversation_sync_dao'
import { HistoryRecoveryDao } from '../history/history_recovery_dao'

export interface MergedChat {
  readonly before: Chat | null
  readonly after: Chat | null
  /** The news showed a message that must not be shown. */
  readonly isHidden: boolean
}

/**
 * Writes chats: whatever is found out about one is merged into what is stored. Part of the caller's transaction, and
 * of many statements, so it belongs into the database's worker.
 */
export class ChatMergeDao {
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao

  constructor(
    private readonly database: AppDatabase,
    private readonly now: number,
  ) {
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
  }

  /** As it is stored, without what `ChatDao` finds out for the screens. */
  async find({ accountId, peerId }: Conversation): Promise<Chat | null> {
    const row = await this.database.first<ChatRow>(
      'SELECT * FROM chats WHERE user_account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    return row && toChat(row)
  }

  /** Answers the chat before and after, with the same version when nothing has changed. */
  async merge(
    conversation: Conversation,
    propose: (stored: Chat | null) => Chat,
    recovery: Recovery | null = null,
  ): Promise<MergedChat> {
    const { accountId, peerId } = conversation
    const stored = await this.find(conversation)
    const proposed = propose(stored)
    const facts = await this.gatherFacts(conversation, proposed)
    const { chat, ordinaryHead, confirmedHead } = mergeChat({ stored, proposed, recovery, facts })
    if (chat && chat !== stored) await this.write(chat)
    if (ordinaryHead !== undefined) {
      await this.records.putText(accountId, ordinaryHeadKey(peerId), JSON.stringify(ordinaryHead))
    }
    if (confirmedHead !== null) {
      await new HistoryRecoveryDao(this.database).confirmMissingHistoryHead(conversation, confirmedHead)
    }
    return { before: stored, after: chat, isHidden: facts.isHidden }
  }

  async write(chat: Chat): Promise<void> {
    const row = toChatRow(chat)
    await this.database.query
      .insertInto('chats')
      .values(row)
      .onConflict((conflict) => conflict.columns(['user_account_id', 'peer_id']).doUpdateSet(row))
      .execute()
  }

  private async gatherFacts(conversation: Conversation, proposed: Chat): Promise<ConversationFacts> {
    const { accountId, peerId } = conversation
    const ordinaryHead = await this.records.getText(accountId, ordinaryHeadKey(peerId))
    const coverage = await this.records.get(accountId, coverageKey(peerId), readConversationSyncState)
    const cleared = await this.database.first<{ order_key: Uint8Array }>(
      'SELECT order_key FROM chat_local_clear WHERE account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    return {
      message: await this.findMessage(conversation, proposed.typeLocalId),
      isHidden: await this.controls.hidden(conversation, proposed.lastMessageId, {
        timed: proposed.lastMessage === chatPreviewMarkers.timed,
      }),
      unreadMessageCount: await new LocalUnreadProjection(this.database).count(conversation, this.now),
      deliveredThroughMessageId: await new OrdinaryDeliveryDao(this.database).knownFrontier(conversation),
      ordinaryHead: ordinaryHead === null ? undefined : readRecord(ordinaryHead, text),
      isCleared: (messageId) =>
        cleared !== null &&
        MessagePosition.compareKeys(MessagePosition.key(messageId), cleared.order_key) <= 0,
      coversHistory: (messageId) =>
        coverage !== null && !coverage.hasMoreNewer && coversHistory(coverage, messageId),
      now: this.now,
    }
  }

  private async findMessage(
    { accountId, peerId }: Conversation,
    localId: number | null,
  ): Promise<PrivateMessage | null> {
    if (localId === null) return null
    const row = await this.database.first<PrivateMessageRow>(
      `SELECT * FROM private_messages WHERE id=?3 AND user_account_id=?1
         AND ((sender_id=?1 AND receiver_id=?2) OR (sender_id=?2 AND receiver_id=?1))`,
      [accountId, peerId, localId],
    )
    return row && toPrivateMessage(row)
  }
}

/*
 * Collects what this device knows about a conversation, lets `mergeChat` decide how news and
 * stored chat combine, and stores the outcome. The decision itself touches no database:
 * `gatherFacts` reads everything beforehand, and `merge` writes afterwards whatever parts of the
 * result have changed. Reads and writes are separate statements, so they belong in one
 * transaction, or a change in between would be overwritten by a result based on older facts.
 */
import { text } from '@/core/json/json_reader'
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { coversHistory, readConversationSyncState } from '@/domain/entities/history/conversation_sync_state'
import type { ChatNews } from '@/domain/services/chat/chat_news'
import { mergeChat } from '@/domain/services/chat/merge_chat'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { toChat, toChatRow } from '@/infrastructure/mappers/chat_mapper'
import type { AppDatabase } from '../../app_database'
import type { ChatRow } from '../../tables/chats'
import { AccountRecords, readRecord } from '../account_records'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { coverageKey } from '../history/conversation_sync_dao'
import { HistoryRecoveryDao } from '../history/history_recovery_dao'

/** The newest message of a conversation that is not timed, as JSON: a text, or null when there is none. */
const ordinaryHeadKey = (peerId: string) => `chat.inboxHistoryHead.${peerId}`

/** Writes chats: whatever is found out about one is merged into what is stored. */
export class ChatMergeDao {
  private readonly records: AccountRecords

  constructor(
    private readonly database: AppDatabase,
    private readonly now: number,
  ) {
    this.records = new AccountRecords(database)
  }

  /** As it is stored, without what `ChatDao` finds out for the screens. */
  async find({ accountId, peerId }: Conversation): Promise<Chat | null> {
    const row = await this.database.first<ChatRow>(
      'SELECT * FROM chats WHERE user_account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    return row && toChat(row)
  }

  /** Answers the chat as it is then: the same object when the news have changed nothing. */
  async merge({ facts, ...news }: News): Promise<Chat | null> {
    const { userAccountId: accountId, peerId } = news.proposed
    const conversation = { accountId, peerId }
    // The caller knows the message and whether it is hidden; the remaining facts are read here, so
    // they match the database at the time of the merge.
    const merged = mergeChat({ ...news, facts: { ...facts, ...(await this.gatherFacts(conversation)) } })
    const { chat, ordinaryHead, confirmedHead } = merged
    // Compares identity, not content. A caller that passes an altered copy as `stored` and gets
    // that same copy back finds it unwritten and must call `write` itself, as
    // `ChatPreviewDao.refresh` does.
    if (chat && chat !== news.stored) await this.write(chat)
    // Undefined leaves the record alone, while null is stored as the JSON text `null`: it is known
    // that there is no ordinary message.
    if (ordinaryHead !== undefined) {
      await this.records.putText(accountId, ordinaryHeadKey(peerId), JSON.stringify(ordinaryHead))
    }
    if (confirmedHead !== null) {
      await new HistoryRecoveryDao(this.database).confirmMissingHistoryHead(conversation, confirmedHead)
    }
    return chat
  }

  /**
   * Inserts the chat or, if the account already has one with this peer, overwrites the columns of
   * the row. Nothing is merged here, so the chat must be complete.
   */
  async write(chat: Chat): Promise<void> {
    const row = toChatRow(chat)
    await this.database.query
      .insertInto('chats')
      .values(row)
      .onConflict((conflict) => conflict.columns(['user_account_id', 'peer_id']).doUpdateSet(row))
      .execute()
  }

  private async gatherFacts(conversation: Conversation): Promise<GatheredFacts> {
    const { accountId, peerId } = conversation
    const ordinaryHead = await this.records.getText(accountId, ordinaryHeadKey(peerId))
    const coverage = await this.records.get(accountId, coverageKey(peerId), readConversationSyncState)
    const cleared = await this.database.first<{ order_key: Uint8Array }>(
      'SELECT order_key FROM chat_local_clear WHERE account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    // `now` is the time given to the constructor, so the unread count and the merge rules use the
    // same moment.
    return {
      unreadMessageCount: await new LocalUnreadProjection(this.database).count(conversation, this.now),
      deliveredThroughMessageId: await new OrdinaryDeliveryDao(this.database).knownFrontier(conversation),
      ordinaryHead: ordinaryHead === null ? undefined : readRecord(ordinaryHead, text),
      // Positions are compared as binary keys. The message at the boundary counts as cleared too,
      // and without a stored boundary nothing does.
      isCleared: (messageId) =>
        cleared !== null &&
        MessagePosition.compareKeys(MessagePosition.key(messageId), cleared.order_key) <= 0,
      // While newer history is still missing, or no sync state is stored, the answer is false
      // whatever ranges are known.
      coversHistory: (messageId) =>
        coverage !== null && !coverage.hasMoreNewer && coversHistory(coverage, messageId),
      now: this.now,
    }
  }
}

type Facts = ChatNews['facts']
/**
 * Splits the facts in two. A new one in `ChatNews` lands here, so the compiler demands that
 * `gatherFacts` supplies it, unless it is named among the caller's.
 */
type GatheredFacts = Omit<Facts, 'message' | 'isHidden'>
type News = Omit<ChatNews, 'facts'> & { readonly facts: Pick<Facts, 'message' | 'isHidden'> }

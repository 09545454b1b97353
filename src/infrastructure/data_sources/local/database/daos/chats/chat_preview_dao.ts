import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { ChatChangeReason } from '@/domain/events/chat/chat_changed_event'
import type {
  ChatChange,
  RecoveredChat,
  SeenRange,
  StoredMessage,
} from '@/domain/repositories/chat_repository'
import { chatMessageProjection, noPreview } from '@/domain/services/chat/chat_message_projection'
import { isSameId } from '@/domain/services/chat/choose_preview'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { toPrivateMessage } from '@/infrastructure/mappers/private_message_mapper'
import type { AppDatabase } from '../../app_database'
import type { PrivateMessageRow } from '../../tables/private_messages'
import { ChatControlDao } from '../chat_controls/chat_control_dao'
import { ConversationHeadDao } from '../chat_controls/conversation_head_dao'
import { hiddenMessageSql, messageOfRow } from '../chat_controls/hidden_messages'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { MessagePageDao } from '../private_messages/message_page_dao'
import { ChatDao } from './chat_dao'
import { ChatMergeDao, type MergedChat } from './chat_merge_dao'

/**
 * Keeps chats in step with the stored messages. Everything here goes by what is stored now, so it may come late, twice
 * or in another order than the messages. It is part of the caller's transaction, and of many statements: it belongs
 * into the database's worker.
 */
export class ChatPreviewDao {
  private readonly chats: ChatMergeDao

  constructor(
    private readonly database: AppDatabase,
    private readonly now: number,
  ) {
    this.chats = new ChatMergeDao(database, now)
  }

  /** Shows a new message, unless the chat shows a newer one. Null when it is gone, or must not be shown. */
  async projectLiveMessage({ accountId, localId, messageId }: StoredMessage): Promise<Chat | null> {
    const message = await this.findVisible(accountId, 'id', localId)
    if (!message) return null
    const isNamed = messageId === null ? isOwn(message) : isSameId(messageId, message.message_id)
    if (!isNamed) return null
    await this.project(message)
    return new ChatDao(this.database).getByUserAndPeer(conversationOf(message))
  }

  /** Null when the chat knows it already. */
  async confirmSendAckPreview({ accountId, localId, messageId }: StoredMessage): Promise<ChatChange | null> {
    const message = await this.findVisible(accountId, 'id', localId)
    if (!message || !isOwn(message) || messageId === null || message.message_id !== messageId) return null
    const { before, after } = await this.project(message)
    // This device's clock gave the draft its place. By the server's, another message may be the newest.
    const latest = await this.findLatest(conversationOf(message))
    const chat = latest && latest.id !== localId ? (await this.project(latest)).after : after
    const isShown = before?.typeLocalId === localId && chat?.typeLocalId === localId
    return this.toChange(before, chat, isShown ? { sendAck: { localId, messageId } } : {})
  }

  /** Merges what the inbox tells. When it shows a message that is gone here, the chat shows the newest that is left. */
  async recover({ chat, ...recovery }: RecoveredChat): Promise<void> {
    const conversation = { accountId: chat.userAccountId, peerId: chat.peerId }
    const { isHidden } = await this.chats.merge(conversation, () => chat, recovery)
    if (isHidden) await this.refresh(conversation)
  }

  /** The peer has seen the own messages of the range, as far as they are not timed. */
  async projectOutgoingRangeSeen(range: SeenRange): Promise<ChatChange | null> {
    const shownId = (await this.chats.find(range))?.lastMessageId ?? null
    if (shownId === null || !isWithin(range, shownId)) return null
    const message = await this.findVisible(range.accountId, 'message_id', shownId)
    return message?.ttl_seconds === null ? this.projectSeen(message) : null
  }

  async projectOutgoingTimedSeen({
    accountId,
    localId,
    messageId,
  }: StoredMessage): Promise<ChatChange | null> {
    const message = await this.findVisible(accountId, 'id', localId)
    return message?.message_id === messageId ? this.projectSeen(message) : null
  }

  /** Nothing that is known of the conversation counts as unread any more, though it was not seen. */
  async markAsRead(conversation: Conversation): Promise<void> {
    const unread = new LocalUnreadProjection(this.database)
    const latest = await new ConversationHeadDao(this.database).latestKnownMessageId(conversation)
    if (latest !== null) await unread.excludeThrough(conversation, latest, this.now)
    await unread.refresh(conversation, this.now)
  }

  /**
   * After messages were edited or have gone: the chat shows the newest that is left. `removedIds` are those that the
   * server has deleted, which need not have been stored here. Answers whether the chat has changed.
   */
  async refresh(conversation: Conversation, removedIds: ReadonlySet<string> = new Set()): Promise<boolean> {
    const chat = await this.chats.find(conversation)
    const latest = await this.findLatest(conversation)
    if (chat && (latest || !isEmpty(chat)) && (await this.isPreviewGone(chat, removedIds))) {
      await this.chats.write({ ...chat, ...noPreview, projectionVersion: chat.projectionVersion + 1 })
    }
    if (latest) await this.project(latest)
    else await new LocalUnreadProjection(this.database).refresh(conversation, this.now)
    return (await this.chats.find(conversation))?.projectionVersion !== chat?.projectionVersion
  }

  /** After the server refused a draft, and it was deleted. Answers whether the chat went with it. */
  async reconcileRejectedPreview(conversation: Conversation): Promise<boolean> {
    await this.refresh(conversation)
    const chat = await this.chats.find(conversation)
    const hasPreview = chat?.typeLocalId !== null || chat.lastMessageId !== null
    if (!chat || hasPreview || chat.historySyncNeeded) return false
    if (await new ConversationHeadDao(this.database).latestKnownMessageId(conversation)) return false
    await new ChatDao(this.database).deleteChat(conversation)
    return true
  }

  private async isPreviewGone(chat: Chat, removedIds: ReadonlySet<string>): Promise<boolean> {
    const { userAccountId: accountId, peerId, typeLocalId, lastMessageId, lastMessage } = chat
    if (typeLocalId !== null) return (await this.findVisible(accountId, 'id', typeLocalId)) === null
    if (lastMessageId === null) return isEmpty(chat)
    const timed = lastMessage === chatPreviewMarkers.timed
    return (
      removedIds.has(lastMessageId) ||
      new ChatControlDao(this.database).hidden({ accountId, peerId }, lastMessageId, { timed })
    )
  }

  private async projectSeen(message: PrivateMessageRow): Promise<ChatChange | null> {
    const { id: localId, message_id: messageId } = message
    const shown = await this.chats.find(conversationOf(message))
    const isShown = shown?.typeLocalId === localId || isSameId(shown?.lastMessageId ?? null, messageId)
    if (!isShown || !isOwn(message) || message.seen_at === null || messageId === null) return null
    const { before, after } = await this.project(message)
    const isNews = before?.lastMessageStatus !== 'seen' && after?.lastMessageStatus === 'seen'
    const repairedProvisional = before?.lastMessageId === null
    return isNews
      ? this.toChange(before, after, { outgoingSeen: { localId, messageId, repairedProvisional } })
      : null
  }

  private project(message: PrivateMessageRow): Promise<MergedChat> {
    return this.chats.merge(conversationOf(message), (chat) =>
      chatMessageProjection(chat, toPrivateMessage(message), chat?.unreadMessageCount ?? 0),
    )
  }

  private async toChange(
    before: Chat | null,
    after: Chat | null,
    reason: ChatChangeReason,
  ): Promise<ChatChange | null> {
    if (!after || after.projectionVersion === before?.projectionVersion) return null
    const { userAccountId: accountId, peerId } = after
    const chat = await new ChatDao(this.database).getByUserAndPeer({ accountId, peerId })
    return chat && { chat, reason }
  }

  private findVisible(
    accountId: string,
    key: 'id' | 'message_id',
    value: string | number,
  ): Promise<PrivateMessageRow | null> {
    return this.database.first(
      `SELECT * FROM private_messages WHERE user_account_id=? AND ${key}=? AND (expires_at IS NULL OR expires_at>?)
         AND NOT ${hiddenMessageSql({ ...messageOfRow(), timed: 'private_messages.ttl_seconds>0' })}`,
      [accountId, value, this.now],
    )
  }

  private findLatest(conversation: Conversation): Promise<PrivateMessageRow | null> {
    return new MessagePageDao(this.database).getLatestMessageForChat(conversation, this.now)
  }
}

function conversationOf({
  user_account_id: accountId,
  sender_id,
  receiver_id,
}: PrivateMessageRow): Conversation {
  return { accountId, peerId: sender_id === accountId ? receiver_id : sender_id }
}

function isOwn({ user_account_id, sender_id }: PrivateMessageRow): boolean {
  return sender_id === user_account_id
}

function isEmpty({ lastMessage }: Chat): boolean {
  return lastMessage === '' || lastMessage === chatPreviewMarkers.historyCleared
}

function isWithin({ firstMessageId, lastMessageId }: SeenRange, messageId: string): boolean {
  const { compare } = MessagePosition
  return compare(messageId, firstMessageId) >= 0 && compare(messageId, lastMessageId) <= 0
}

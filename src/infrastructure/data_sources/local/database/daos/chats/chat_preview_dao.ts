import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { RecoveredChat } from '@/domain/repositories/chat_repository'
import { chatMessageProjection, noPreview } from '@/domain/services/chat/chat_message_projection'
import { toPrivateMessage } from '@/infrastructure/mappers/private_message_mapper'
import type { AppDatabase } from '../../app_database'
import type { PrivateMessageRow } from '../../tables/private_messages'
import { ChatControlDao } from '../chat_controls/chat_control_dao'
import { ConversationHeadDao } from '../chat_controls/conversation_head_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { MessagePageDao } from '../private_messages/message_page_dao'
import { ChatDao } from './chat_dao'
import { ChatMergeDao } from './chat_merge_dao'

/**
 * Keeps chats in step with the messages. It takes many statements, so it belongs into the database's worker, in the
 * transaction that changes the messages.
 */
export class ChatPreviewDao {
  private readonly chats: ChatMergeDao
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao
  private readonly unread: LocalUnreadProjection

  constructor(
    private readonly database: AppDatabase,
    private readonly now: number,
  ) {
    this.chats = new ChatMergeDao(database, now)
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
    this.unread = new LocalUnreadProjection(database)
  }

  /**
   * After anything has happened to the messages of a conversation: its chat shows the newest one, as it is stored now.
   * Only of messages that were never stored here it must be told that the server has deleted them: `removedIds`.
   * Answers whether the chat has changed.
   */
  async refresh(conversation: Conversation, removedIds: ReadonlySet<string> = new Set()): Promise<boolean> {
    const before = await this.chats.find(conversation)
    const row = await new MessagePageDao(this.database).getLatestMessageForChat(conversation, this.now)
    const latest = row && toPrivateMessage(row)
    const isGone = before && (await this.isPreviewGone(before, latest, removedIds))
    const stored = before && isGone ? { ...before, ...noPreview } : before
    const proposed = latest ? chatMessageProjection(stored, latest) : stored
    if (!proposed) return false
    const facts = { message: latest, isHidden: false }
    const chat = await this.chats.merge({ stored, proposed, recovery: null, facts })
    if (chat && isGone && chat === stored) {
      await this.chats.write({ ...chat, projectionVersion: chat.projectionVersion + 1 })
    }
    return chat !== before
  }

  /** What the server's inbox tells. Where it shows a message that is gone here, the newest one left is shown. */
  async recover({ chat: proposed, ...recovery }: RecoveredChat): Promise<void> {
    const { userAccountId: accountId, peerId, typeLocalId, lastMessageId, lastMessage } = proposed
    const conversation = { accountId, peerId }
    const timed = lastMessage === chatPreviewMarkers.timed
    const isHidden = await this.controls.hidden(conversation, lastMessageId, { timed })
    const message = typeLocalId === null ? null : await this.findMessage(conversation, typeLocalId)
    const stored = await this.chats.find(conversation)
    await this.chats.merge({ stored, proposed, recovery, facts: { message, isHidden } })
    if (isHidden) await this.refresh(conversation)
  }

  /** Nothing that is known of the conversation counts as unread any more, though it was not seen. */
  async markAsRead(conversation: Conversation): Promise<void> {
    const latest = await this.heads.latestKnownMessageId(conversation)
    if (latest !== null) await this.unread.excludeThrough(conversation, latest, this.now)
    await this.unread.refresh(conversation, this.now)
  }

  /** After the server refused a draft, and it was deleted. Answers whether the chat went with it. */
  async reconcileRejectedPreview(conversation: Conversation): Promise<boolean> {
    await this.refresh(conversation)
    const chat = await this.chats.find(conversation)
    if (!chat || !isEmpty(chat) || chat.historySyncNeeded) return false
    if (await this.heads.latestKnownMessageId(conversation)) return false
    await new ChatDao(this.database).deleteChat(conversation)
    return true
  }

  private async isPreviewGone(
    chat: Chat,
    latest: PrivateMessage | null,
    removedIds: ReadonlySet<string>,
  ): Promise<boolean> {
    const { userAccountId: accountId, peerId, typeLocalId, lastMessageId, lastMessage } = chat
    // A stored message that is not the newest one has been followed by others, or has gone.
    if (typeLocalId !== null) return typeLocalId !== latest?.id
    if (lastMessageId === null) return latest !== null && isEmpty(chat)
    const timed = lastMessage === chatPreviewMarkers.timed
    return (
      removedIds.has(lastMessageId) || this.controls.hidden({ accountId, peerId }, lastMessageId, { timed })
    )
  }

  private async findMessage(
    { accountId, peerId }: Conversation,
    localId: number,
  ): Promise<PrivateMessage | null> {
    const row = await this.database.first<PrivateMessageRow>(
      'SELECT * FROM private_messages WHERE id=?3 AND user_account_id=?1 AND ?2 IN (sender_id,receiver_id)',
      [accountId, peerId, localId],
    )
    return row && toPrivateMessage(row)
  }
}

function isEmpty({ typeLocalId, lastMessageId, lastMessage }: Chat): boolean {
  const hasNoText = lastMessage === '' || lastMessage === chatPreviewMarkers.historyCleared
  return typeLocalId === null && lastMessageId === null && hasNoText
}

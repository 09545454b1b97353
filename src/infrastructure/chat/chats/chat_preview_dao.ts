import { type Chat, chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { showsNothing } from '@/domain/chat/chats/chat_preview'
import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { mergeChat } from '@/domain/chat/chats/merge_chat'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { ChatRow } from '@/infrastructure/database/tables/chats'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationHeadDao } from '../controls/conversation_head_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { HistoryRecoveryDao } from '../history/history_recovery_dao'
import { MessagePageDao } from '../messages/message_page_dao'
import { toPrivateMessage } from '../messages/private_message_mapper'
import { ChatDao } from './chat_dao'
import { toChat, toChatRow } from './chat_mapper'
import { ConversationFactsDao, orderedId } from './conversation_facts_dao'

/**
 * Updates chats after their messages have changed. This takes many statements, so it should run in the database's
 * worker, in the same transaction as the change.
 */
export class ChatPreviewDao {
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao

  constructor(
    private readonly database: AppDatabase,
    private readonly now: number,
  ) {
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
  }

  /**
   * Updates the chat after any change to the stored messages of its conversation. `removedIds`: messages that the
   * server has deleted, needed only for those that were never stored here. Returns whether the chat has changed.
   */
  refresh(conversation: Conversation, removedIds: Iterable<string> = []): Promise<boolean> {
    return this.merge(conversation, null, new Set(removedIds))
  }

  /**
   * Like `refresh`, but marks the chat as changed in any case, because clearing also changes the text of a chat that
   * was empty.
   */
  async refreshCleared(conversation: Conversation): Promise<void> {
    if (await this.refresh(conversation)) return
    const { accountId, peerId } = conversation
    await this.database.run(
      'UPDATE chats SET projection_version=projection_version+1 WHERE user_account_id=? AND peer_id=?',
      [accountId, peerId],
    )
  }

  /** Merges the chat with its entry in the server's inbox. Returns whether the chat has changed. */
  recover(inbox: RecoveredChat): Promise<boolean> {
    const { userAccountId: accountId, peerId } = inbox.chat
    return this.merge({ accountId, peerId }, inbox, new Set())
  }

  /** Makes all known messages of the conversation count as read, without marking them as seen. */
  async markAsRead(conversation: Conversation): Promise<void> {
    const unread = new LocalUnreadProjection(this.database)
    const latest = await this.heads.latestKnownMessageId(conversation)
    if (latest !== null) await unread.excludeThrough(conversation, latest, this.now)
    await unread.refresh(conversation, this.now)
  }

  /** Updates the chat after a draft was refused and deleted. Deletes the chat if no other message of it is known. */
  async reconcileRejectedPreview(conversation: Conversation): Promise<void> {
    await this.refresh(conversation)
    const chat = await this.find(conversation)
    if (!chat || !showsNothing(chat) || chat.historySyncNeeded) return
    if (await this.heads.latestKnownMessageId(conversation)) return
    await new ChatDao(this.database).deleteChat(conversation)
  }

  private async merge(
    conversation: Conversation,
    inbox: RecoveredChat | null,
    goneIds: Set<string>,
  ): Promise<boolean> {
    const facts = new ConversationFactsDao(this.database)
    const stored = await this.find(conversation)
    const latest = await new MessagePageDao(this.database).getLatestMessageForChat(conversation, this.now)
    // Checks the stored preview only if its message is not stored here. Otherwise `latest`, which is never hidden,
    // replaces it.
    const told = [stored?.typeLocalId === null ? stored : null, inbox?.chat]
    for (const chat of told) {
      if (chat?.lastMessageId && (await this.isHidden(chat))) goneIds.add(chat.lastMessageId)
    }
    for (const incoming of [stored?.latestIncomingMessageId, inbox?.chat.latestIncomingMessageId]) {
      if (incoming && (await this.controls.hidden(conversation, incoming))) goneIds.add(incoming)
    }
    const { chat, ordinaryHead, confirmedHead } = mergeChat({
      stored,
      inbox,
      latest: latest && { ...toPrivateMessage(latest), messageId: orderedId(latest.message_id) },
      goneIds,
      facts: await facts.gather(conversation, this.now),
    })
    if (chat && chat !== stored) await this.database.upsert('chats', toChatRow(chat))
    if (ordinaryHead !== undefined) await facts.saveOrdinaryHead(conversation, ordinaryHead)
    if (confirmedHead !== null) {
      await new HistoryRecoveryDao(this.database).confirmMissingHistoryHead(conversation, confirmedHead)
    }
    return chat !== stored
  }

  private isHidden({ userAccountId: accountId, peerId, lastMessageId, lastMessage }: Chat): Promise<boolean> {
    const timed = lastMessage === chatPreviewMarkers.timed
    return this.controls.hidden({ accountId, peerId }, lastMessageId, { timed })
  }

  /** Returns the chat as it is stored, without the details that `ChatDao` adds for the screens. */
  private async find({ accountId, peerId }: Conversation): Promise<Chat | null> {
    const row = await this.database.first<ChatRow>(
      'SELECT * FROM chats WHERE user_account_id=? AND peer_id=?',
      [accountId, peerId],
    )
    return row && toChat(row)
  }
}

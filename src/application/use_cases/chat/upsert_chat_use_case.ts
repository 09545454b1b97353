import type { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { ChatChangedEvent } from '@/domain/events/chat/chat_changed_event'
import type {
  ChatChange,
  ChatRepository,
  SeenRange,
  StoredMessage,
} from '@/domain/repositories/chat_repository'

/**
 * Brings chats up to date and tells those who show them. What is told is the chat as it is stored then, so the order
 * of the news does not matter.
 */
export class UpsertChatUseCase {
  constructor(
    private readonly chats: ChatRepository,
    private readonly events: DomainEventPublisher,
  ) {}

  async call(chat: Chat): Promise<Result<void>> {
    return this.tell(await this.chats.upsertChat(chat))
  }

  /** A message was received, or written here. */
  async projectLiveMessage(message: StoredMessage): Promise<Result<void>> {
    return this.tell(await this.chats.projectLiveMessage(message))
  }

  async confirmSendAckPreview(message: StoredMessage): Promise<Result<void>> {
    return this.tellChange(await this.chats.confirmSendAckPreview(message))
  }

  async projectOutgoingRangeSeen(range: SeenRange): Promise<Result<void>> {
    return this.tellChange(await this.chats.projectOutgoingRangeSeen(range))
  }

  async projectOutgoingTimedSeen(message: StoredMessage): Promise<Result<void>> {
    return this.tellChange(await this.chats.projectOutgoingTimedSeen(message))
  }

  /** The stores have changed the chat themselves. */
  async publishCurrent(conversation: Conversation): Promise<Result<void>> {
    return this.tell(await this.chats.getChatByPeerId(conversation))
  }

  /** Messages were edited, deleted or cleared, or were seen by the user. */
  async refreshPreview(conversation: Conversation, removedIds?: ReadonlySet<string>): Promise<Result<void>> {
    return this.tell(await this.chats.refreshPreview(conversation, removedIds))
  }

  private tell(result: Result<Chat | null>): Result<void> {
    return this.tellChange(mapResult(result, (chat) => chat && { chat, reason: {} }))
  }

  private tellChange(result: Result<ChatChange | null>): Result<void> {
    if (!result.ok) return result
    if (result.value) {
      const { chat, reason } = result.value
      this.events.publish(new ChatChangedEvent(chat.userAccountId, chat, reason))
    }
    return success()
  }
}

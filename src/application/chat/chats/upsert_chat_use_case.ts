import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { type Result, success } from '@/core/errors/result'
import { ChatChangedEvent } from '@/domain/chat/chats/chat_changed_event'
import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'

/**
 * After anything has happened to the messages of a conversation: brings its chat into step and tells those who show it.
 * It goes by what is stored, so it may come late and more than once.
 */
export class UpsertChatUseCase {
  constructor(
    private readonly chats: Pick<ChatRepository, 'refreshPreview'>,
    private readonly events: DomainEventPublisher,
  ) {}

  async call(conversation: Conversation): Promise<Result<void>> {
    const chat = await this.chats.refreshPreview(conversation)
    if (!chat.ok) return chat
    if (chat.value) this.events.publish(new ChatChangedEvent(chat.value))
    return success()
  }
}

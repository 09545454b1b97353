import type { Result } from '@/core/errors/result'
import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { UpsertChatUseCase } from './upsert_chat_use_case'

/** Nothing of the conversation counts as unread any more. Its peer does not learn of it. */
export class MarkChatAsReadUseCase {
  constructor(
    private readonly chats: Pick<ChatRepository, 'markAsRead'>,
    private readonly upsertChat: Pick<UpsertChatUseCase, 'call'>,
  ) {}

  async call(conversation: Conversation): Promise<Result<void>> {
    const marked = await this.chats.markAsRead(conversation)
    return marked.ok ? this.upsertChat.call(conversation) : marked
  }
}

import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import { ChatChangedEvent } from '@/domain/chat/chats/chat_changed_event'
import { ChatDeletedEvent, ChatMutationAppliedEvent } from '@/domain/chat/chats/chat_mutation_events'
import type { ChangeOptions, ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { ChatRepository } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { TimedMessageRepository } from '@/domain/chat/messages/timed_message_repository'
import type { ToldChanges } from '../catching_up/models/told_changes'

/** Edits, deletions and clearings reach the stored messages, and those who show them. */
export class ApplyChatChangesUseCase {
  constructor(
    private readonly mutations: Pick<ChatMutationRepository, 'apply' | 'applyConversationChanges'>,
    private readonly timed: Pick<TimedMessageRepository, 'apply'>,
    private readonly chats: Pick<ChatRepository, 'getChatByPeerId'>,
    private readonly events: DomainEventPublisher,
  ) {}

  /** In the account's context. What comes twice, or late, does no harm. */
  async call(told: ToldChanges, options: ChangeOptions = {}): Promise<void> {
    const accountId = AccountContext.currentId
    if (told.about === 'conversations') {
      await this.mutations.applyConversationChanges(accountId, told.changes, options)
      for (const { peerUserId: peerId } of told.changes) await this.tell({ accountId, peerId }, 'all')
      return
    }
    const conversation = { accountId, peerId: told.peerId }
    if (told.about === 'messages') {
      await this.mutations.apply(conversation, told.changes, options)
      return this.tell(
        conversation,
        told.changes.map(({ messageId }) => messageId),
      )
    }
    const { isCurrent = () => true } = options
    const changed: string[] = []
    for (const { change, isVerified } of told.changes) {
      if (await this.timed.apply(conversation, change, { isVerified, isCurrent }))
        changed.push(change.messageId)
    }
    await this.tell(conversation, changed)
  }

  /** These messages are stored otherwise than before, or no more; or the conversation as a whole. */
  async tell(conversation: Conversation, messageIds: readonly string[] | 'all'): Promise<void> {
    if (messageIds.length === 0) return
    const { accountId, peerId } = conversation
    const isCleared = messageIds === 'all'
    const chat = await this.chats.getChatByPeerId(conversation)
    if (chat.ok && chat.value) this.events.publish(new ChatChangedEvent(chat.value))
    else if (chat.ok && isCleared) this.events.publish(new ChatDeletedEvent(accountId, peerId))
    this.events.publish(
      new ChatMutationAppliedEvent(accountId, peerId, isCleared ? [] : messageIds, isCleared),
    )
  }
}

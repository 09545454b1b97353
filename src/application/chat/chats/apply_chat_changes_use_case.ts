import { AccountContext } from '@/core/context/account_context'
import type { ApplyOptions, ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { TimedMessageRepository } from '@/domain/chat/messages/timed_message_repository'
import type { ToldChanges } from '../catching_up/models/told_changes'

/** Applies the edits, deletions and clearings that the server reports to the stored messages. */
export class ApplyChatChangesUseCase {
  constructor(
    private readonly mutations: Pick<ChatMutationRepository, 'apply' | 'applyConversationChanges'>,
    private readonly timed: Pick<TimedMessageRepository, 'apply'>,
  ) {}

  /** Must run in the account's context. Idempotent: the same changes may come twice, or late. */
  async call(told: ToldChanges, options: ApplyOptions = {}): Promise<void> {
    const accountId = AccountContext.currentId
    if (told.about === 'conversations')
      return this.mutations.applyConversationChanges(accountId, told.changes, options)
    const conversation = { accountId, peerId: told.peerId }
    if (told.about === 'messages') return this.mutations.apply(conversation, told.changes, options)
    const { isCurrent = () => true } = options
    for (const { change, isVerified } of told.changes) {
      await this.timed.apply(conversation, change, { isVerified, isCurrent })
    }
  }
}

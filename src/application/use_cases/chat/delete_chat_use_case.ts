import { AccountContext } from '@/core/context/account_context'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'

interface ChangeSync {
  /** Sends what is stored for the server. */
  flush(accountId: string): Promise<void>
  /** Tells the screens. */
  conversationCleared(conversation: Conversation): Promise<void>
}

interface Params {
  readonly peerId: string
  /** For the peer too, and on all devices. */
  readonly forEveryone: boolean
  /** The conversation goes from the list, on all devices of the account. */
  readonly removeConversation: boolean
}

/** Clears a conversation on this device alone, unless the parameters reach further. */
export class DeleteChatUseCase extends AccountUseCase<void, Params> {
  constructor(
    private readonly chats: Pick<
      ChatMutationRepository,
      'latestKnownMessageId' | 'clearChat' | 'queueConversationCommand'
    >,
    private readonly sync: ChangeSync,
  ) {
    super()
  }

  protected async execute({ peerId, forEveryone, removeConversation }: Params): Promise<Result<void>> {
    const accountId = AccountContext.currentId
    const conversation = { accountId, peerId }
    try {
      if (forEveryone || removeConversation) {
        await this.chats.queueConversationCommand(conversation, {
          requestId: crypto.randomUUID(),
          action: removeConversation ? 'deleteConversation' : 'clear',
          scope: forEveryone ? 'everyone' : 'me',
          peerUserId: peerId,
        })
        await this.sync.flush(accountId)
      } else {
        await this.chats.clearChat(conversation, await this.chats.latestKnownMessageId(conversation))
        await this.sync.conversationCleared(conversation)
      }
      return success()
    } catch {
      // Both have reported why.
      return failed(new StorageFailure())
    }
  }
}

import { AccountContext } from '@/core/context/account_context'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'

/** Tells the server what becomes of a conversation. It stays stored until the server has answered. */
export interface ConversationCommand {
  readonly requestId: string
  readonly action: 'clear' | 'deleteConversation'
  readonly scope: 'everyone' | 'me'
  readonly peerUserId: string
}

interface ConversationClearing extends Pick<ChatMutationRepository, 'latestKnownMessageId'> {
  /** Clears the conversation on this device, up to the message and with all drafts. */
  clearChat(conversation: Conversation, boundary: string | null): Promise<void>
  /** Stores the command alone: the conversation is cleared here when the server says that it was done. */
  queueConversationCommand(conversation: Conversation, command: ConversationCommand): Promise<void>
}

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
    private readonly chats: ConversationClearing,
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

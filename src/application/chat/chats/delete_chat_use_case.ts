import { AccountContext } from '@/core/context/account_context'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { ChatMutationSync } from '../catching_up/chat_mutation_sync'
import type { ApplyChatChangesUseCase } from './apply_chat_changes_use_case'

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
    private readonly changes: Pick<ApplyChatChangesUseCase, 'tell'>,
    private readonly sync: Pick<ChatMutationSync, 'flush'>,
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
        this.sync.flush(accountId)
      } else {
        await this.chats.clearChat(conversation, await this.chats.latestKnownMessageId(conversation))
        await this.changes.tell(conversation, 'all')
      }
      return success()
    } catch {
      // The repository has reported why.
      return failed(new StorageFailure())
    }
  }
}

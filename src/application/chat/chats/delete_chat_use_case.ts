import { AccountContext } from '@/core/context/account_context'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { ConversationCommand } from '@/domain/chat/chats/chat_command'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ChatMutationSync } from '../catching_up/chat_mutation_sync'
import type { UnsentRecordings } from '../files/unsent_recordings'
import type { ConversationWords } from '../messages/conversation_words'

interface Params {
  readonly peerId: string
  /** Also clears the conversation for the peer, and on all devices. */
  readonly forEveryone: boolean
  /**
   * Also removes the conversation from the list, on all devices of the account; with `forEveryone`, for the peer, too.
   */
  readonly removeConversation: boolean
}

/**
 * Clears a conversation, including messages that still waited to be sent: on this device at once, and elsewhere (see
 * the parameters) as soon as there is a connection.
 */
export class DeleteChatUseCase extends AccountUseCase<void, Params> {
  constructor(
    private readonly chats: Pick<ChatMutationRepository, 'latestKnownMessageId' | 'clearChat'>,
    private readonly words: {
      of(conversation: Conversation): Pick<ConversationWords, 'idsToClear' | 'remove'>
    },
    private readonly recordings: Pick<UnsentRecordings, 'clearWith'>,
    private readonly sync: Pick<ChatMutationSync, 'flush'>,
  ) {
    super()
  }

  protected async execute({ peerId, forEveryone, removeConversation }: Params): Promise<Result<void>> {
    const accountId = AccountContext.currentId
    const conversation = { accountId, peerId }
    const command: ConversationCommand = {
      requestId: crypto.randomUUID(),
      action: removeConversation ? 'deleteConversation' : 'clear',
      scope: forEveryone ? 'everyone' : 'me',
      peerUserId: peerId,
    }
    const isForThisDevice = !forEveryone && !removeConversation
    try {
      await this.recordings.clearWith(conversation, async () => {
        const boundary = await this.chats.latestKnownMessageId(conversation)
        const words = this.words.of(conversation)
        const wordsIds = await words.idsToClear({ isDeleted: removeConversation })
        await this.chats.clearChat(conversation, boundary, isForThisDevice ? undefined : command, wordsIds)
        words.remove(wordsIds)
      })
      if (!isForThisDevice) this.sync.flush(accountId)
      return success()
    } catch {
      // The repository has already reported the error.
      return failed(new StorageFailure())
    }
  }
}

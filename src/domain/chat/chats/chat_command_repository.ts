import type { Observable } from 'rxjs'
import type { ChatCommand, ConversationCommand } from './chat_command'
import type { Conversation } from './conversation'

/** Of a conversation, as the server has them. The user writes on other devices too. */
export interface NewestMessages {
  readonly incoming: string | null
  readonly own: string | null
}

/** The user's changes on their way to the server. `ChatMutationRepository` puts them there, with what they change. */
export abstract class ChatCommandRepository {
  /** All that the server has not answered, oldest first. */
  abstract pending(accountId: string): Promise<ChatCommand[]>
  /** The server has done it. */
  abstract settle(accountId: string, requestId: string): Promise<void>
  /** The server has refused it for good: an edited message gets its old text back, unless it has changed since. */
  abstract reject(accountId: string, requestId: string, code: string): Promise<void>
  /**
   * The conversation was cleared by somebody who did not know yet what was written since: then the command waits until
   * its user has decided, as it does when the server cannot say what is newest (null). Answers true when it is not to be
   * sent: for that, or because it was done meanwhile.
   */
  abstract postponeOvertaken(
    accountId: string,
    command: ConversationCommand,
    newest: NewestMessages | null,
  ): Promise<boolean>
  /** The clearings that wait for their user, by the peer, now and whenever that changes. */
  abstract watchUndecided(accountId: string): Observable<ReadonlyMap<string, ConversationCommand>>
  /** The conversation stays cleared on this device, and only here. To clear it once more ends the waiting too. */
  abstract dropUndecided(conversation: Conversation): Promise<void>
  /**
   * Whether the server still has to learn that the conversation was cleared or deleted. What it sends of the
   * conversation until then may be what was cleared.
   */
  abstract hasUnresolvedControl(conversation: Conversation): Promise<boolean>
}

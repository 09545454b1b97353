import type { ChatCommand } from './chat_command'
import type { Conversation } from './conversation'

/** The user's changes on their way to the server. `ChatMutationRepository` puts them there, with what they change. */
export abstract class ChatCommandRepository {
  /** Up to 100 that the server has not answered, oldest first. */
  abstract pending(accountId: string): Promise<ChatCommand[]>
  /** The server has done it. */
  abstract settle(accountId: string, requestId: string): Promise<void>
  /** The server has refused it for good: an edited message gets its old text back, unless it has changed since. */
  abstract reject(accountId: string, requestId: string, code: string): Promise<void>
  /**
   * Whether the server still has to learn that the conversation was cleared or deleted. What it sends of the
   * conversation until then may be what was cleared.
   */
  abstract hasUnresolvedControl(conversation: Conversation): Promise<boolean>
}

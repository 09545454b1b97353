import type { Observable } from 'rxjs'
import type { ChatCommand, ConversationCommand } from './chat_command'
import type { Conversation } from './conversation'

/**
 * The peer's newest message on the server, and the conversation's last message if the user has written it, on any
 * device.
 */
export interface NewestMessages {
  readonly incoming: string | null
  readonly own: string | null
}

/**
 * The user's changes that wait for the server. `ChatMutationRepository` adds each one, together with its effect on this
 * device.
 */
export abstract class ChatCommandRepository {
  /** Returns the commands that still have to be sent, the oldest first. */
  abstract pending(accountId: string): Promise<ChatCommand[]>
  /** Removes a command that the server has carried out. */
  abstract settle(accountId: string, requestId: string): Promise<void>
  /**
   * Undoes a command that was refused for good. An edited message gets its old text back, unless it was changed since.
   */
  abstract reject(accountId: string, requestId: string, code: string): Promise<void>
  /**
   * Checks a command that clears or deletes a conversation, before it is sent. The server could also clear messages
   * that were written after the command. If there are such messages, or might be (`newest` is null), the command waits
   * until the user has decided. Returns true if the command must not be sent: for this reason, or because it is done
   * already.
   */
  abstract postponeOvertaken(
    accountId: string,
    command: ConversationCommand,
    newest: NewestMessages | null,
  ): Promise<boolean>
  /** Emits the commands that wait for the user's decision, by the peer's id: now, and after each change. */
  abstract watchUndecided(accountId: string): Observable<ReadonlyMap<string, ConversationCommand>>
  /**
   * Drops a command that waits for the user's decision, so that the conversation stays cleared on this device only.
   * Clearing the conversation again drops the waiting command, too.
   */
  abstract dropUndecided(conversation: Conversation): Promise<void>
  /**
   * Whether the server still has to be told that the conversation was cleared or deleted. Until then, it may send
   * messages that are already cleared here.
   */
  abstract hasUnresolvedControl(conversation: Conversation): Promise<boolean>
}

import type { PrivateMessage } from '../messages/private_message'
import type { ConversationChange, MessageChange } from './chat_change'
import type { ConversationCommand, DeleteCommand, EditCommand } from './chat_command'
import type { Conversation } from './conversation'

export interface ApplyOptions {
  /** Called before the changes are committed. If it returns false, none of them is stored. */
  readonly isCurrent?: () => boolean
  /**
   * The changes are the answer to a request, so the cursor moves to the last of them. Changes that the server sends
   * live do not move it, because earlier ones may be missing.
   */
  readonly replay?: boolean
}

/** `notEditable`: the message is gone, has expired or was edited elsewhere. */
export type QueueEditOutcome = 'queued' | 'notEditable'

/**
 * Edits and removes stored messages. Errors are reported and thrown. An `ObsoleteWorkException` means that `isCurrent`
 * has returned false.
 */
export abstract class ChatMutationRepository {
  /** Applies all changes or none. */
  abstract apply(
    conversation: Conversation,
    changes: readonly MessageChange[],
    options?: ApplyOptions,
  ): Promise<void>
  /**
   * Applies all changes or none, but may remove the oldest messages of a cleared conversation in advance. A change that
   * was applied before has no effect.
   */
  abstract applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options?: ApplyOptions,
  ): Promise<void>
  /**
   * Returns the cursor from which the next changes are requested: changes to messages with the peer or, without a peer,
   * to conversations.
   */
  abstract cursor(accountId: string, peerId?: string): Promise<string | null>

  // Changes by the user. A command is stored together with its change, and sent to the server later.

  abstract queueEdit(
    message: PrivateMessage,
    command: EditCommand,
    editedAt: number,
  ): Promise<QueueEditOutcome>
  /** Without a command, the message is deleted only on this device. */
  abstract deleteMessage(
    conversation: Conversation,
    messageId: string,
    command?: DeleteCommand,
  ): Promise<void>
  /**
   * Clears the conversation, but nothing newer than the message `boundary`, and deletes all messages that the server
   * has not confirmed. `wordsIds`: the ids of unsent texts in `ConversationWords` that are cleared as well.
   */
  abstract clearChat(
    conversation: Conversation,
    boundary: string | null,
    command?: ConversationCommand,
    wordsIds?: readonly string[],
  ): Promise<void>

  /** Whether the message was deleted or cleared, or has expired here. */
  abstract hidden(conversation: Conversation, messageId: string): Promise<boolean>
  /** Returns the newest message that was ever known in the conversation, even if it was removed since. */
  abstract latestKnownMessageId(conversation: Conversation): Promise<string | null>
}

import type { PrivateMessage } from '../messages/private_message'
import type { ConversationChange, MessageChange } from './chat_change'
import type { ConversationCommand, DeleteCommand, EditCommand } from './chat_command'
import type { Conversation } from './conversation'

export interface ApplyOptions {
  /** Called before the changes are committed. If it returns false, none of them is stored. */
  readonly isCurrent?: () => boolean
  /** The changes were requested, so they move the cursor. Live changes do not, because earlier ones may be missing. */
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
   * Applies all changes or none. Only old messages that are to be cleared may be removed in advance. A change that was
   * applied before has no effect.
   */
  abstract applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options?: ApplyOptions,
  ): Promise<void>
  /** Returns the cursor for the next replay of changes to the peer's messages; without a peer, to conversations. */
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
   * Clears the conversation, at most up to the message `boundary`, and all messages that were not sent. `wordsIds`: the
   * unsent texts that are cleared as well.
   */
  abstract clearChat(
    conversation: Conversation,
    boundary: string | null,
    command?: ConversationCommand,
    wordsIds?: readonly string[],
  ): Promise<void>

  /** Whether the message was deleted or cleared on this device, or has expired here. */
  abstract hidden(conversation: Conversation, messageId: string): Promise<boolean>
  /** Returns the newest message that was ever known in the conversation, even if it was removed since. */
  abstract latestKnownMessageId(conversation: Conversation): Promise<string | null>
}

import type { PrivateMessage } from '../messages/private_message'
import type { ConversationChange, MessageChange } from './chat_change'
import type { ConversationCommand, DeleteCommand, EditCommand } from './chat_command'
import type { Conversation } from './conversation'

export interface ApplyOptions {
  /** Asked before the changes are stored for good: none of them is when it answers false. */
  readonly isCurrent?: () => boolean
  /** They were asked for, from the cursor on, and so move it. Those that come live can leave holes behind them. */
  readonly replay?: boolean
}

/** `notEditable`: the message is gone, has expired or was edited elsewhere. */
export type QueueEditOutcome = 'queued' | 'notEditable'

/**
 * Whatever edits or removes stored messages goes through here. It throws what goes wrong, after reporting it; an
 * `ObsoleteWorkException` says that `isCurrent` has turned false.
 */
export abstract class ChatMutationRepository {
  /** All or none. */
  abstract apply(
    conversation: Conversation,
    changes: readonly MessageChange[],
    options?: ApplyOptions,
  ): Promise<void>
  /** All or none; a change that was applied before does nothing. */
  abstract applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options?: ApplyOptions,
  ): Promise<void>
  /** Where the next replay begins: of a peer's messages, or, without one, of whole conversations. */
  abstract cursor(accountId: string, peerId?: string): Promise<string | null>

  // What the user changes. Where there is a command, it is stored with the change, for the server to learn of it.

  abstract queueEdit(
    message: PrivateMessage,
    command: EditCommand,
    editedAt: number,
  ): Promise<QueueEditOutcome>
  /** Without a command on this device only. */
  abstract deleteMessage(
    conversation: Conversation,
    messageId: string,
    command?: DeleteCommand,
  ): Promise<void>
  /** Up to the message, with all that was not sent. `wordsIds`: the unsent words that go too. */
  abstract clearChat(
    conversation: Conversation,
    boundary: string | null,
    command?: ConversationCommand,
    wordsIds?: readonly string[],
  ): Promise<void>

  /** Whether the message was deleted or cleared on this device. */
  abstract hidden(conversation: Conversation, messageId: string): Promise<boolean>
  /** The newest message that ever stood in the conversation. */
  abstract latestKnownMessageId(conversation: Conversation): Promise<string | null>
}

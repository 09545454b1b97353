import type { Observable } from 'rxjs'
import type { ConversationChange, MessageChange } from '@/domain/entities/chat/chat_change'
import type { ReplyRemovalBatch } from '@/domain/entities/chat/chat_reply_removal'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { PayloadMessage } from '@/domain/entities/private_messages/payload_message'

export interface ChangeOptions {
  /** Asked before the changes are stored for good: none of them is when it answers false. */
  readonly isCurrent?: () => boolean
  /** They were asked for, from the cursor on, and so move it. Those that come live can leave holes behind them. */
  readonly replay?: boolean
}

/**
 * Whatever edits or removes stored messages goes through here. It throws what goes wrong, after reporting it; an
 * `ObsoleteWorkException` says that `isCurrent` has turned false.
 */
export abstract class ChatMutationRepository {
  /** All or none. */
  abstract apply(
    conversation: Conversation,
    changes: readonly MessageChange[],
    options?: ChangeOptions,
  ): Promise<void>
  /** All or none; a change that was applied before does nothing. */
  abstract applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options?: ChangeOptions,
  ): Promise<void>
  /** Where the next replay begins: of a peer's messages, or, without one, of whole conversations. */
  abstract cursor(accountId: string, peerId?: string): Promise<string | null>

  /** The removals of all accounts, told before they begin; whoever comes late first hears of those under way. */
  abstract readonly replyRemovals: Observable<ReplyRemovalBatch>
  abstract watchReplyRemovals(conversation: Conversation): Observable<ReplyRemovalBatch>

  /** Whether the message was deleted or cleared on this device. */
  abstract hidden(conversation: Conversation, messageId: string): Promise<boolean>
  /** The newest message that ever stood in the conversation. */
  abstract latestKnownMessageId(conversation: Conversation): Promise<string | null>
  /** The body of a message that was edited; null when it never was. */
  abstract editedPayload(accountId: string, messageId: string): Promise<PayloadMessage | null>
}

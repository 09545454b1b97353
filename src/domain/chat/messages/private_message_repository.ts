import type { Observable } from 'rxjs'
import type { Conversation } from '../chats/conversation'
import type { MessageType } from './message_type'
import type { PayloadMessage } from './payload_message'
import type { PrivateMessage } from './private_message'

export interface MessagePageOptions {
  /** The local id of the last message of the page before; the newest page without it. */
  readonly beforeLocalId?: number | null
  /** Messages that were sent before this time are left out. */
  readonly clearedAfterMillis?: number | null
}

export interface MediaPageQuery {
  readonly accountId: string
  /** Without it, the media of all conversations. */
  readonly peerId?: string | null
  readonly type: Exclude<MessageType, 'text'>
  /** The last message of the page before. */
  readonly before?: { readonly id: number; readonly sentAt: number } | null
  readonly clearedAfterMillis?: number | null
}

/** A message that the user has not seen yet. */
export interface UnreadMessage {
  readonly localId: number
  readonly messageId: string
}

/**
 * The messages on this device. What belongs to others of its kind stands in `IncomingMessageRepository`,
 * `OutboundMessageRepository` and `SeenReceiptRepository`. All of them throw what goes wrong, after reporting it: the
 * use cases turn it into failures. Timed messages whose time is over are in no page, though their rows may still exist.
 */
export abstract class PrivateMessageRepository {
  abstract findByLocalId(localId: number): Promise<PrivateMessage | null>
  abstract findByMessageId(accountId: string, messageId: string | null): Promise<PrivateMessage | null>
  /** Up to 30, newest first, in the order of the server; drafts stand where their time puts them. */
  abstract getMessages(conversation: Conversation, options?: MessagePageOptions): Promise<PrivateMessage[]>
  /** Up to 24 of one type, those sent last first. */
  abstract getMediaMessages(query: MediaPageQuery): Promise<PrivateMessage[]>
  /** At most 100. */
  abstract getUnreadCount(conversation: Conversation, clearedAfterMillis?: number | null): Promise<number>
  /** The oldest of the messages that `getUnreadCount` counts. */
  abstract getFirstUnread(conversation: Conversation): Promise<UnreadMessage | null>
  /** The messages that replies of a conversation quote, as far as they can still be shown. */
  abstract getReplyTargets(
    conversation: Conversation,
    messageIds: Iterable<string>,
  ): Promise<PrivateMessage[]>
  /** Those of the messages of which is known here that they were deleted or cleared, or have expired. */
  abstract getGone(conversation: Conversation, messageIds: Iterable<string>): Promise<ReadonlySet<string>>
  /**
   * The local ids of all messages, of any conversation, that were just stored, changed or removed. Who shows many
   * messages reads these again, with `getVisible`.
   */
  abstract readonly changedIds: Observable<ReadonlySet<number>>
  /** Those of the conversation among them that can be shown. */
  abstract getVisible(conversation: Conversation, localIds: Iterable<number>): Promise<PrivateMessage[]>

  /**
   * Stores a message of the user's own, before it is sent; answers it with its local id. `wordsIds`: what was typed for
   * it, which stands in `ConversationWords` until the same moment.
   */
  abstract add(message: PrivateMessage, wordsIds?: readonly string[]): Promise<PrivateMessage>
  /** Null when the message is gone. */
  abstract updateMessageValue(localId: number, value: PayloadMessage): Promise<PrivateMessage | null>
  /** Deletes up to 1000 messages that were sent before the time and answers how many: call it again while it is full. */
  abstract deleteMessagesBeforeForChat(conversation: Conversation, sentBefore: number): Promise<number>
}

import type { Observable } from 'rxjs'
import type { Conversation } from '../chats/conversation'
import type { MessageType } from './message_type'
import type { PayloadMessage } from './payload_message'
import type { PrivateMessage } from './private_message'

export interface MessagePageOptions {
  /** The local id of the last message of the previous page. Without it, the newest messages are returned. */
  readonly beforeLocalId?: number | null
  /** Messages that were sent before this time are left out. */
  readonly clearedAfterMillis?: number | null
}

export interface MediaPageQuery {
  readonly accountId: string
  /** If it is missing, the media of all conversations are returned. */
  readonly peerId?: string | null
  readonly type: Exclude<MessageType, 'text'>
  /** The last message of the previous page. */
  readonly before?: { readonly id: number; readonly sentAt: number } | null
  readonly clearedAfterMillis?: number | null
}

/** A message that the user has not seen yet. */
export interface UnreadMessage {
  readonly localId: number
  readonly messageId: string
}

/**
 * The messages on this device. Receiving, sending and receipts have their own repositories:
 * `IncomingMessageRepository`, `OutboundMessageRepository` and `SeenReceiptRepository`. All of them report and throw
 * errors, which the use cases turn into failures. Expired messages are in no page, though their rows may still exist.
 */
export abstract class PrivateMessageRepository {
  abstract findByLocalId(localId: number): Promise<PrivateMessage | null>
  abstract findByMessageId(accountId: string, messageId: string | null): Promise<PrivateMessage | null>
  /** Returns up to 30 messages in the server's order, the newest first. Drafts are placed by their time. */
  abstract getMessages(conversation: Conversation, options?: MessagePageOptions): Promise<PrivateMessage[]>
  /** Returns up to 24 messages of one type. Those that were sent last come first. */
  abstract getMediaMessages(query: MediaPageQuery): Promise<PrivateMessage[]>
  /** Returns at most 100. */
  abstract getUnreadCount(conversation: Conversation, clearedAfterMillis?: number | null): Promise<number>
  /** Returns the oldest message that `getUnreadCount` counts. */
  abstract getFirstUnread(conversation: Conversation): Promise<UnreadMessage | null>
  /** Returns the messages that are quoted by replies in the conversation, as far as they can still be shown. */
  abstract getReplyTargets(
    conversation: Conversation,
    messageIds: Iterable<string>,
  ): Promise<PrivateMessage[]>
  /** Returns those of the messages that are known to be deleted or cleared, or have expired. */
  abstract getGone(conversation: Conversation, messageIds: Iterable<string>): Promise<ReadonlySet<string>>
  /**
   * Emits the local ids of messages that were just stored, changed or removed, in any conversation. Screens then read
   * these messages again with `getVisible`.
   */
  abstract readonly changedIds: Observable<ReadonlySet<number>>
  /** Returns those of the messages that belong to the conversation and can be shown. */
  abstract getVisible(conversation: Conversation, localIds: Iterable<number>): Promise<PrivateMessage[]>

  /**
   * Stores an own message before it is sent, and returns it with its local id. `wordsIds`: the ids of the unsent texts
   * in `ConversationWords` from which the message was made.
   */
  abstract add(message: PrivateMessage, wordsIds?: readonly string[]): Promise<PrivateMessage>
  /** Returns null if the message is gone. */
  abstract updateMessageValue(localId: number, value: PayloadMessage): Promise<PrivateMessage | null>
  /** Deletes up to 1000 messages that were sent before this time. Returns how many: if 1000, there may be more. */
  abstract deleteMessagesBeforeForChat(conversation: Conversation, sentBefore: number): Promise<number>
}

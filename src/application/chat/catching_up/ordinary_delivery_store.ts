import type { Conversation } from '@/domain/chat/chats/conversation'

/**
 * How far the delivery of the messages that are not timed has come in each conversation: up to where the server knows
 * that they arrived (the frontier), up to where it must still be told, and where a scan of what waited there goes on.
 * Frontier and owed position never move back.
 */
export abstract class OrdinaryDeliveryStore {
  /** The server knows that everything up to the message has arrived. */
  abstract applyFrontier(conversation: Conversation, messageId: string): Promise<void>
  /** Up to 100 conversations with the positions that the server must be told. */
  abstract pending(accountId: string): Promise<{ peerId: string; messageId: string }[]>
  abstract continuation(conversation: Conversation): Promise<string | null>
  /** The oldest message that the running scan has found. */
  abstract firstOfflineMessage(conversation: Conversation): Promise<string | null>
  /** The server has refused the continuation: the scan begins anew, but still knows where its messages began. */
  abstract discardContinuation(conversation: Conversation, continuation: string): Promise<void>
  /** The user has leapt over what the scan had still to bring: everything up to the message counts as arrived. */
  abstract finishJump(conversation: Conversation, messageId: string): Promise<void>
  /** Whether the chat says that there are deliveries to confirm. */
  abstract hasPendingConversation(conversation: Conversation): Promise<boolean>
}

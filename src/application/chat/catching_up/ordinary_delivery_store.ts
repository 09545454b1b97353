import type { Conversation } from '@/domain/chat/chats/conversation'

/**
 * Stores how far the delivery of ordinary (not timed) messages has come in each conversation: the message up to which
 * the server knows that they have arrived (the frontier), the one up to which it must still be told (the owed
 * position), and where a scan for waiting messages continues. Frontier and owed position never move back.
 */
export abstract class OrdinaryDeliveryStore {
  /** Notes that the server knows that everything up to the message has arrived. */
  abstract applyFrontier(conversation: Conversation, messageId: string): Promise<void>
  /** Returns the owed position of each conversation that has one. */
  abstract pending(accountId: string): Promise<{ peerId: string; messageId: string }[]>
  abstract continuation(conversation: Conversation): Promise<string | null>
  /**
   * The oldest message that has waited for this device, as far as the running scan of the waiting messages has found
   * it.
   */
  abstract firstOfflineMessage(conversation: Conversation): Promise<string | null>
  /** Called when the server refuses the continuation: the scan begins anew, but keeps its `firstOfflineMessage`. */
  abstract discardContinuation(conversation: Conversation, continuation: string): Promise<void>
  /** Ends the scan because the user has jumped to a newer message: everything up to that message counts as arrived. */
  abstract finishJump(conversation: Conversation, messageId: string): Promise<void>
  /** Whether the chat has incoming messages of which the server does not know yet that they have arrived. */
  abstract hasPendingConversation(conversation: Conversation): Promise<boolean>
}

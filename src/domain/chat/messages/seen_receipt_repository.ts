import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from './private_message'

/** From one message to a later one, both included, of those that one side sent to the other. */
export interface OrdinarySeenRange {
  /** The account whose messages these are: one of the two sides. */
  readonly forUserId: string
  readonly senderUserId: string
  readonly receiverUserId: string
  readonly fromMessageId: string
  readonly toMessageId: string
}

/** The peer's receipt for a timed message of the account. */
export interface OutgoingTimedSeen extends Conversation {
  readonly messageId: string
  readonly seenAt: number
  /** When a receipt arrived that the peer had just sent. */
  readonly liveReceiptArrivalMillis: number | null
}

/** `missing`: the message is not known yet, its receipt may only be early. */
export type OutgoingTimedSeenResult =
  | { readonly outcome: 'applied'; readonly message: PrivateMessage }
  | { readonly outcome: 'unchanged' | 'missing' }

/**
 * Who has seen what, and which receipts the server still has to get. Timed messages are seen one by one, because that
 * starts their time; all others in ranges.
 */
export abstract class SeenReceiptRepository {
  /** The user has seen a message of the peer. Null when it was seen before or is gone. */
  abstract markSingleMessageSeen(
    conversation: Conversation,
    messageId: string,
    seenAt: number,
  ): Promise<PrivateMessage | null>
  abstract applyOutgoingTimedSeen(receipt: OutgoingTimedSeen): Promise<OutgoingTimedSeenResult>
  /**
   * Answers how many messages were marked. `queue`: the account has seen them, and the server must be told;
   * `offlineJump`: also when none of them is stored here.
   */
  abstract applyOrdinarySeenRange(
    range: OrdinarySeenRange,
    seenAt: number,
    options?: { queue?: boolean; offlineJump?: boolean },
  ): Promise<number>

  /** Timed messages of which the server does not know yet that they have arrived here. */
  abstract pendingDeliveries(accountId: string): Promise<{ id: string; peer: string }[]>
  abstract acknowledgeDeliveries(accountId: string, messageIds: readonly string[]): Promise<void>
  abstract pendingTimedSeen(accountId: string): Promise<{ id: string; peer: string }[]>
  abstract markSeenSynced(accountId: string, messageIds: readonly string[]): Promise<void>
  abstract pendingOrdinarySeen(accountId: string): Promise<{ from: string; to: string; peer: string }[]>
  abstract acknowledgeOrdinarySeen(
    conversation: Conversation,
    fromMessageId: string,
    toMessageId: string,
  ): Promise<void>
}

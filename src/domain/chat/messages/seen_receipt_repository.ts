import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from './private_message'

/** The messages, except timed ones, that one user has sent to the other, from one message to a later one (inclusive). */
export interface OrdinarySeenRange {
  /** The account on this device for which the range is stored: one of the two users. */
  readonly forUserId: string
  readonly senderUserId: string
  readonly receiverUserId: string
  readonly fromMessageId: string
  readonly toMessageId: string
}

/** The peer has seen a timed message of the account. */
export interface OutgoingTimedSeen extends Conversation {
  readonly messageId: string
  readonly seenAt: number
  /** When the receipt arrived, if the peer had just sent it; otherwise null. */
  readonly liveReceiptArrivalMillis: number | null
}

/** `missing`: the message is not stored here, perhaps because its receipt came first. */
export type OutgoingTimedSeenResult =
  | { readonly outcome: 'applied'; readonly message: PrivateMessage }
  | { readonly outcome: 'unchanged' | 'missing' }

/**
 * Stores who has seen which messages, and which receipts still have to be sent to the server. Timed messages are marked
 * one by one, because this starts their lifetime; all others are marked in ranges.
 */
export abstract class SeenReceiptRepository {
  /** Marks a message of the peer as seen. Returns null if it was seen before or is gone. */
  abstract markSingleMessageSeen(
    conversation: Conversation,
    messageId: string,
    seenAt: number,
  ): Promise<PrivateMessage | null>
  abstract applyOutgoingTimedSeen(receipt: OutgoingTimedSeen): Promise<OutgoingTimedSeenResult>
  /**
   * Marks the range as seen, and returns how many messages have changed. `queue`: the account has seen them, so the
   * server must be told. `offlineJump`: the server is told even if no message has changed here.
   */
  abstract applyOrdinarySeenRange(
    range: OrdinarySeenRange,
    seenAt: number,
    options?: { queue?: boolean; offlineJump?: boolean },
  ): Promise<number>

  /** Returns the timed messages that have arrived here without the server knowing it yet. */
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

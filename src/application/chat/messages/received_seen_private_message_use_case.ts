import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { SeenPrivateMessageIncomingEvent } from '@/application/socket/dispatcher/typed_incoming_event'
import type { EarlyReceipts } from '@/application/socket/early_receipts'
import { PendingSeenSession } from '@/application/socket/pending_seen_session'
import type { Conversation } from '@/domain/chat/chats/conversation'
import {
  OrdinarySeenRangeAppliedEvent,
  PrivateMessageReceivedSeenEvent,
} from '@/domain/chat/messages/receiving_events'
import type {
  OrdinarySeenRange,
  OutgoingTimedSeen,
  SeenReceiptRepository,
} from '@/domain/chat/messages/seen_receipt_repository'
import { isPossibleTime } from '@/domain/chat/messages/timed_message_expiration'

/**
 * Marks messages as seen that were seen elsewhere: by the peer, or by the user on another device. A receipt can come
 * before this device knows the message's id, and then waits for that.
 */
export class ReceivedSeenPrivateMessageUseCase {
  constructor(
    private readonly receipts: SeenReceiptRepository,
    private readonly early: EarlyReceipts,
    private readonly events: DomainEventPublisher,
  ) {}

  /** Called when the peer has seen timed messages of the account. */
  async call(seen: SeenPrivateMessageIncomingEvent): Promise<void> {
    const { forUserId: accountId, receiverUserId: peerId, seenDateTime: seenAt, messageIds } = seen
    const session = PendingSeenSession.current
    if (!session?.isCurrent() || !isPossibleTime(seenAt)) return
    for (const messageId of messageIds) {
      const { liveReceiptArrivalMillis, monotonicReceivedMillis } = seen
      const receipt = { accountId, peerId, messageId, seenAt, liveReceiptArrivalMillis }
      // Added before the message is looked for. Otherwise, a message that is stored just then would miss its receipt.
      await this.apply(this.early.add(receipt, session, monotonicReceivedMillis).receipt)
    }
  }

  /** Applies the receipts that came before this device knew the id of the account's message. */
  async applyEarly(conversation: Conversation, messageId: string): Promise<void> {
    const early = this.early.find({ ...conversation, messageId })
    if (early) await this.apply(early.receipt)
    const seenAt = this.early.findSeenAt({ ...conversation, messageId })
    if (seenAt === null) return
    const { accountId, peerId } = conversation
    const people = { forUserId: accountId, senderUserId: accountId, receiverUserId: peerId }
    await this.applyRange({ ...people, fromMessageId: messageId, toMessageId: messageId }, seenAt)
  }

  /** Marks a range of ordinary (not timed) messages as seen. */
  async applyOrdinaryRange(range: OrdinarySeenRange, seenAt: number): Promise<void> {
    if (!isPossibleTime(seenAt)) return
    if (range.forUserId === range.senderUserId) this.early.addRange(range, seenAt)
    await this.applyRange(range, seenAt)
  }

  private async applyRange(range: OrdinarySeenRange, seenAt: number): Promise<void> {
    const changes = await this.receipts.applyOrdinarySeenRange(range, seenAt)
    if (changes > 0) this.events.publish(new OrdinarySeenRangeAppliedEvent(range, seenAt))
  }

  private async apply(receipt: OutgoingTimedSeen): Promise<void> {
    const result = await this.receipts.applyOutgoingTimedSeen(receipt)
    if (result.outcome !== 'missing') this.early.remove(receipt)
    if (result.outcome !== 'applied') return
    this.events.publish(new PrivateMessageReceivedSeenEvent(result.message))
  }
}

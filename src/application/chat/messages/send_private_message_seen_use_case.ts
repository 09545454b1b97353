import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import { ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import {
  OrdinarySeenRangeAppliedEvent,
  PrivateMessageSeenEvent,
} from '@/domain/chat/messages/receiving_events'
import type { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'

/** Marks a peer's message as seen by the user. This starts the time of a timed message, and the peer will be told. */
export class SendPrivateMessageSeenUseCase extends AccountUseCase<
  void,
  { readonly senderId: string; readonly messageId: string }
> {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'findByMessageId'>,
    private readonly receipts: SeenReceiptRepository,
    private readonly time: SecureTimeService,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {
    super()
  }

  protected async execute({
    senderId,
    messageId,
  }: {
    senderId: string
    messageId: string
  }): Promise<Result<void>> {
    const conversation = { accountId: AccountContext.currentId, peerId: senderId }
    const seen = await this.guard.runAsync(() => this.see(conversation, messageId), {
      context: 'SendPrivateMessageSeenUseCase',
    })
    if (!seen.ok) return seen
    return seen.value ? success() : failed(new ValidationFailure(undefined, 'Invalid Seen boundary'))
  }

  /**
   * Marks all ordinary (not timed) messages of the peer as seen, from the first to the last of the given ones. Returns
   * the given ids in order, or none if nothing has changed.
   */
  async observeOrdinary(
    conversation: Conversation,
    messageIds: readonly string[],
    seenAt: number,
  ): Promise<string[]> {
    const sorted = messageIds.toSorted(MessagePosition.compare)
    const [from, to] = [sorted.at(0), sorted.at(-1)]
    if (from === undefined || to === undefined) return []
    return (await this.seeRange(conversation, from, to, { seenAt })) ? sorted : []
  }

  /** Marks a range of messages as seen because the user has jumped over them. Some may not be on this device. */
  async observeOfflineJump(conversation: Conversation, from: string, to: string): Promise<void> {
    await this.seeRange(conversation, from, to, { seenAt: this.time.now(), offlineJump: true })
  }

  /** Marks one message as seen. Returns false if this device has no such message from the peer. */
  private async see(conversation: Conversation, messageId: string): Promise<boolean> {
    const { accountId, peerId } = conversation
    const message = await this.messages.findByMessageId(accountId, messageId)
    if (message?.senderId !== peerId || message.receiverId !== accountId) return false
    const seenAt = this.time.now()
    if (message.ttlSeconds === null) {
      await this.observeOrdinary(conversation, [messageId], seenAt)
      return true
    }
    const seen = await this.receipts.markSingleMessageSeen(conversation, messageId, seenAt)
    if (seen) this.events.publish(new PrivateMessageSeenEvent(accountId, peerId, [messageId]))
    return true
  }

  /** Marks a range of messages as seen. Returns whether that has changed anything. */
  private async seeRange(
    { accountId, peerId }: Conversation,
    fromMessageId: string,
    toMessageId: string,
    { seenAt, offlineJump = false }: { seenAt: number; offlineJump?: boolean },
  ): Promise<boolean> {
    const range = {
      forUserId: accountId,
      senderUserId: peerId,
      receiverUserId: accountId,
      fromMessageId,
      toMessageId,
    }
    const options = { queue: true, offlineJump }
    const changes = await this.receipts.applyOrdinarySeenRange(range, seenAt, options)
    if (changes > 0 || offlineJump) {
      this.events.publish(new OrdinarySeenRangeAppliedEvent(range, seenAt, true))
    }
    return changes > 0
  }
}

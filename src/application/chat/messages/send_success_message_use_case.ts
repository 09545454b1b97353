import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { Guard } from '@/core/errors/guard'
import type {
  OutboundMessageRepository,
  SendAck,
  SendAckOutcome,
} from '@/domain/chat/messages/outbound_message_repository'
import { conversationOf } from '@/domain/chat/messages/private_message'
import { PrivateMessageSendSuccessEvent } from '@/domain/chat/messages/sending_events'
import type { ReceivedSeenPrivateMessageUseCase } from './received_seen_private_message_use_case'

/** Handles the server's acknowledgement of a sent message, which names the message's id. It may come repeatedly. */
export class SendSuccessMessageUseCase {
  constructor(
    private readonly messages: OutboundMessageRepository,
    private readonly seen: ReceivedSeenPrivateMessageUseCase,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {}

  async call(
    ack: SendAck,
    { conversationRequestSent = false }: { conversationRequestSent?: boolean } = {},
  ): Promise<SendAckOutcome> {
    const result = await this.messages.confirmSendAck(ack)
    const { outcome } = result
    if (outcome === 'serverIdCollision' || outcome === 'conflictingIdentity') {
      this.guard.capture(new Error('Conflicting server message ID'), 'SendSuccessMessageUseCase', { outcome })
    }
    if (!('message' in result)) return outcome
    const { message, presentationEligible } = result
    const { accountId, messageId } = ack
    const isNews = outcome === 'confirmed' && presentationEligible
    this.events.publish(
      new PrivateMessageSendSuccessEvent(
        accountId,
        ack.localId,
        message.receiverId,
        messageId,
        message.sentAt,
        presentationEligible,
        isNews && conversationRequestSent,
      ),
    )
    await this.seen.applyEarly(conversationOf(message), messageId)
    return outcome
  }
}

import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'

/** Sends a message whose file has been uploaded. Notes the upload in the database first. */
export class SendUploadedMessageUseCase {
  constructor(
    private readonly messages: Pick<OutboundMessageRepository, 'noteFileArrived'>,
    private readonly events: DomainEventPublisher,
  ) {}

  async call(accountId: string, localId: number): Promise<void> {
    const message = await this.messages.noteFileArrived(accountId, localId)
    if (message) this.events.publish(new PrivateMessageSendingEvent(message))
  }
}

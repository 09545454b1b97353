import type { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import type { UpsertChatUseCase } from '@/application/use_cases/chat/upsert_chat_use_case'
import type { Guard } from '@/core/errors/guard'
import { conversationOf } from '@/domain/entities/private_messages/private_message'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendingEvent,
  PrivateMessageSendRejectedEvent,
} from '@/domain/events/private_messages/sending_events'
import type { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'

/** Keeps chats in step with messages on their way out. What comes in is stored together with its chat. */
export class ChatMessageEventHandler {
  constructor(
    private readonly events: DomainEventStream,
    private readonly messages: Pick<PrivateMessageRepository, 'findByLocalId'>,
    private readonly chats: Pick<UpsertChatUseCase, 'call'>,
    private readonly guard: Guard,
  ) {}

  init(): void {
    const { events, chats, guard } = this
    events.on(PrivateMessageSendingEvent).subscribe(({ message }) => chats.call(conversationOf(message)))
    events
      .on(PrivateMessageSendRejectedEvent)
      .subscribe(({ forUserId: accountId, peerUserId: peerId }) => chats.call({ accountId, peerId }))
    events
      .on(PrivateMessageSendFailedEvent)
      .subscribe(({ localIds }) =>
        guard.runBoundary(() => this.showFailed(localIds), 'ChatMessageEventHandler.showFailed'),
      )
  }

  private async showFailed(localIds: readonly number[]): Promise<void> {
    for (const localId of localIds) {
      const message = await this.messages.findByLocalId(localId)
      if (message) await this.chats.call(conversationOf(message))
    }
  }
}

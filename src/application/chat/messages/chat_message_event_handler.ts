import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { Guard } from '@/core/errors/guard'
import { conversationOf } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendingEvent,
  PrivateMessageSendRejectedEvent,
} from '@/domain/chat/messages/sending_events'
import type { UpsertChatUseCase } from '../chats/upsert_chat_use_case'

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

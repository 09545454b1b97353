/*
 * Checks that a message was really sent by the account, stores it, and then tells the rest of the
 * application. Events go out only for the messages that the repository returns as stored, followed
 * by the changed chats. A seen mark is dealt with last, when the message is already in place.
 */
import type { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { FormatException } from '@/core/exceptions/format_exception'
import { conversationOf, type PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { OwnPrivateMessageSyncedEvent } from '@/domain/events/private_messages/receiving_events'
import type { IncomingMessageRepository } from '@/domain/repositories/incoming_message_repository'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { tellChats } from '../chat/tell_chats'
import type { ReceivedSeenPrivateMessageUseCase } from './received_seen_private_message_use_case'

/** Stores what the account has sent from another device. */
export class SyncOwnPrivateMessageUseCase {
  constructor(
    private readonly messages: IncomingMessageRepository,
    private readonly seen: ReceivedSeenPrivateMessageUseCase,
    private readonly events: DomainEventPublisher,
  ) {}

  async call(message: PrivateMessage): Promise<void> {
    const { userAccountId: accountId, senderId, receiverId, messageId } = message
    // Refuses messages from somebody else, messages from the account to itself, and ids that give
    // no position key. It throws before anything is stored or published.
    if (senderId !== accountId || receiverId === accountId || !MessagePosition.keyOrNull(messageId)) {
      throw new FormatException('Invalid own-message account or identity.')
    }
    const { messages, chats } = await this.messages.persistIncoming(accountId, [message])
    for (const stored of messages) this.events.publish(new OwnPrivateMessageSyncedEvent(stored.message))
    tellChats(this.events, chats)
    if (messageId !== null) await this.seen.applyEarly(conversationOf(message), messageId)
  }
}

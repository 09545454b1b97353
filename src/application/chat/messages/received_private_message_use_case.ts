import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import type { DeliveryPage } from '@/domain/chat/messages/delivery_page'
import type {
  IncomingMessageRepository,
  PersistedMessage,
} from '@/domain/chat/messages/incoming_message_repository'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { unreadablePayload } from '@/domain/chat/messages/payload_message'
import { changePrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  PrivateMessageReceivedEvent,
  SyncOfflinePrivateMessagesEvent,
} from '@/domain/chat/messages/receiving_events'
import { fromSyncedMessage, type SyncPrivateMessages } from '../catching_up/models/sync_private_messages'
import type { ReceivedKeyVersions } from '../encryption/received_key_versions'
import { noticingNoRoom } from './noticing_no_room'

/** The page that has brought waiting messages, and whether it is still wanted. */
interface Delivery {
  readonly page: DeliveryPage
  readonly isCurrent: () => boolean
}

/**
 * Stores messages from peers. Throws if they cannot be stored, because the service will send them again. A message that
 * is damaged or belongs to somebody else is reported, and does not stop the others.
 */
export class ReceivedPrivateMessageUseCase {
  constructor(
    private readonly messages: IncomingMessageRepository,
    private readonly keyVersions: ReceivedKeyVersions,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {}

  /** Stores messages that peers have just sent. */
  async call(accountId: string, messages: readonly PrivateMessage[]): Promise<void> {
    const sound = this.check(accountId, messages)
    const stored = await noticingNoRoom(this.events, () => this.messages.persistIncoming(accountId, sound))
    for (const { inserted, message } of stored) {
      if (inserted) this.events.publish(new PrivateMessageReceivedEvent(message))
    }
    this.keyVersions.note(accountId, sound)
  }

  /** Stores messages that had waited on the service for this device. */
  async receiveWaiting(
    accountId: string,
    waiting: readonly (SyncPrivateMessages | null)[],
    delivery: Delivery | null = null,
  ): Promise<void> {
    const all = waiting
      .filter((one) => one !== null)
      .map((one) => fromSyncedMessage({ accountId, peerId: one.senderUserId }, one))
    if (all.length < waiting.length) this.report('A message that waited is damaged')
    const messages = this.check(accountId, all, delivery?.page.peerId)
    const stored = await noticingNoRoom(this.events, () =>
      delivery
        ? this.messages.persistDeliveryPage(delivery.page, messages, delivery.isCurrent)
        : this.messages.persistIncoming(accountId, messages.map(unseen)),
    )
    for (const [senderId, ofSender] of bySender(stored)) {
      this.events.publish(
        new SyncOfflinePrivateMessagesEvent(
          accountId,
          senderId,
          ofSender.map(({ message }) => message),
        ),
      )
    }
    this.keyVersions.note(accountId, messages)
  }

  private check(accountId: string, messages: readonly PrivateMessage[], peerId?: string): PrivateMessage[] {
    return messages.filter(({ messageId, senderId, receiverId, payload }) => {
      const isOwn = receiverId === accountId && senderId !== accountId && senderId === (peerId ?? senderId)
      const hasPlace = MessagePosition.keyOrNull(messageId) !== null
      if (!isOwn) this.report('A received message belongs to somebody else')
      else if (!hasPlace) this.report('A received message has no place in its conversation')
      else if (payload === unreadablePayload) this.report('The payload of a received message is damaged')
      return isOwn && hasPlace
    })
  }

  private report(problem: string): void {
    this.guard.capture(new FormatException(problem), 'ReceivedPrivateMessageUseCase')
  }
}

/** Returns the message as unseen: it may have been seen on another device, but it still counts as new on this one. */
function unseen(message: PrivateMessage): PrivateMessage {
  if (message.seenAt === null) return message
  return changePrivateMessage(message, { seenAt: null, status: 'sentSuccess' })
}

function bySender(stored: readonly PersistedMessage[]): ReadonlyMap<string, PersistedMessage[]> {
  const senders = new Map<string, PersistedMessage[]>()
  for (const one of stored) {
    const { senderId } = one.message
    senders.set(senderId, [...(senders.get(senderId) ?? []), one])
  }
  return senders
}

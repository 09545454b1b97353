import type { TextKey } from '@/core/texts/text_table'
import { DomainEvent } from '@/domain/events/domain_event'
import type { PrivateMessage } from './private_message'

/** A message of the account's own is stored and waits to be sent, for the first time or again. */
export class PrivateMessageSendingEvent extends DomainEvent {
  constructor(readonly message: PrivateMessage) {
    super()
  }

  get forUserId(): string {
    return this.message.userAccountId
  }
}

/** The server has a message of the account's own, under this id from now on. */
export class PrivateMessageSendSuccessEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly localId: number,
    readonly receiverUserId: string,
    readonly messageId: string,
    readonly sentAt: number,
    /** False when it was deleted or has expired meanwhile: nothing may show it. */
    readonly presentationEligible: boolean,
    /** It opened the conversation: the peer is asked whether to go on. */
    readonly conversationRequestSent: boolean,
  ) {
    super()
  }
}

/** Messages of the account's own were not sent; each can be tried again. */
export class PrivateMessageSendFailedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly localIds: readonly number[],
    /** What the user should hear of it, in the conversation with this peer. */
    readonly notice: { readonly peerUserId: string; readonly messageKey: TextKey } | null = null,
  ) {
    super()
  }
}

/** The server does not allow the conversation, and so the message was taken back. */
export class PrivateMessageSendRejectedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly localId: number,
    readonly messageKey: TextKey,
  ) {
    super()
  }
}

import type { TextKey } from '@/core/texts/text_table'
import { DomainEvent } from '@/domain/events/domain_event'
import type { PrivateMessage } from './private_message'

/** An own message is stored and ready to be sent, for the first time or again. */
export class PrivateMessageSendingEvent extends DomainEvent {
  constructor(readonly message: PrivateMessage) {
    super()
  }

  get forUserId(): string {
    return this.message.userAccountId
  }
}

/** The server has received an own message, which has the id `messageId` from now on. */
export class PrivateMessageSendSuccessEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly localId: number,
    readonly receiverUserId: string,
    readonly messageId: string,
    readonly sentAt: number,
    /** False if the message must not be shown, for example because it was deleted or has expired meanwhile. */
    readonly presentationEligible: boolean,
    /** The message has started the conversation: the peer is asked whether to continue it. */
    readonly conversationRequestSent: boolean,
  ) {
    super()
  }
}

/** Own messages could not be sent. Each of them can be sent again. */
export class PrivateMessageSendFailedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly localIds: readonly number[],
    /** What to tell the user in the conversation with this peer; null for nothing. */
    readonly notice: { readonly peerUserId: string; readonly messageKey: TextKey } | null = null,
  ) {
    super()
  }
}

/** The server does not allow the conversation, so the message was removed. */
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

import type { ToldChanges } from '@/application/chat/catching_up/models/told_changes'
import type { JsonRecord } from '@/core/json/json_reader'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'

/** An event of the chat service in its own type; `kind` tells them apart. */
export type TypedIncomingEvent =
  | BlockChangedIncomingEvent
  | SyncOwnPrivateMessageIncomingEvent
  | ReceivedMessagesIncomingEvent
  | SendSuccessMessageIncomingEvent
  | SeenPrivateMessageIncomingEvent
  | OrdinarySeenRangeIncomingEvent
  | MessageActionIncomingEvent
  | ChatChangesIncomingEvent
  | SystemMessageIncomingEvent
  | SystemMessageReadIncomingEvent

export interface BlockChangedIncomingEvent {
  readonly kind: 'blockChanged'
  readonly forUserId: string
  readonly peerUserId: string
  readonly blocked: boolean
  /** True if the account has blocked or unblocked the peer; false if the peer has blocked or unblocked the account. */
  readonly isOwnBlock: boolean
}

/** The account has sent a message from another device. */
export interface SyncOwnPrivateMessageIncomingEvent {
  readonly kind: 'ownMessage'
  readonly message: PrivateMessage
}

export interface ReceivedMessagesIncomingEvent {
  readonly kind: 'receivedMessages'
  /** The message of the event, and those of the next events that came before it was stored. */
  readonly messages: PrivateMessage[]
}

/** The service has accepted a message that this device has sent. */
export interface SendSuccessMessageIncomingEvent {
  readonly kind: 'sendSuccess'
  /** The message's local id in the database that `clientKeyNamespace` names. */
  readonly key: number
  readonly clientKeyNamespace: string | null
  readonly receiverUserId: string | null
  readonly messageId: string
  readonly dateTime: number
  readonly conversationRequestSent: boolean
}

/** The peer has seen single messages of the account. */
export interface SeenPrivateMessageIncomingEvent {
  readonly kind: 'seenMessages'
  readonly forUserId: string
  /** The peer's id. */
  readonly receiverUserId: string
  readonly messageIds: readonly string[]
  readonly seenDateTime: number
  readonly liveReceiptArrivalMillis: number | null
  readonly monotonicReceivedMillis: number | null
}

/** All ordinary (not timed) messages from `fromMessageId` to `toMessageId` were seen. */
export interface OrdinarySeenRangeIncomingEvent {
  readonly kind: 'seenRange'
  readonly forUserId: string
  readonly senderUserId: string
  readonly receiverUserId: string
  readonly fromMessageId: string
  readonly toMessageId: string
  readonly seenDateTime: number
}

/** The peer is doing something, for example typing. */
export interface MessageActionIncomingEvent {
  readonly kind: 'messageAction'
  readonly senderUserId: string
  readonly receiverUserId: string
  readonly type: string
}

/** Messages or whole conversations were changed elsewhere. */
export interface ChatChangesIncomingEvent {
  readonly kind: 'chatChanges'
  readonly forUserId: string
  readonly told: ToldChanges
}

/** The account has got a message from the operators or from a service. */
export interface SystemMessageIncomingEvent {
  readonly kind: 'systemMessage'
  readonly message: JsonRecord
}

/** The account has read a system message, on any of its devices. */
export interface SystemMessageReadIncomingEvent {
  readonly kind: 'systemMessageRead'
  readonly messageId: string
}

/** Whether the event is for this account. True if the event does not say for whom it is. */
export function isFor(accountId: string, event: TypedIncomingEvent): boolean {
  if ('forUserId' in event) return event.forUserId === accountId
  switch (event.kind) {
    case 'ownMessage':
      return event.message.userAccountId === accountId
    case 'receivedMessages':
      return event.messages.every(({ userAccountId }) => userAccountId === accountId)
    case 'messageAction':
      return event.receiverUserId === accountId
    case 'sendSuccess':
    case 'systemMessage':
    case 'systemMessageRead':
      return true
  }
}

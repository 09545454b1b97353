import type { Chat } from '@/domain/entities/chat/chat'
import { DomainEvent } from '../domain_event'

/** The account's own message that a chat shows as its preview. */
export interface OutgoingPreview {
  readonly localId: number
  readonly messageId: string
}

export interface SeenPreview extends OutgoingPreview {
  /** The preview had not heard of the server's acknowledgement before. */
  readonly repairedProvisional: boolean
}

/** Why a chat has changed, for those who show it; all else they see in the chat itself. */
export interface ChatChangeReason {
  /** The peer has seen the message shown as preview. */
  readonly outgoingSeen?: SeenPreview
  /** The server has acknowledged the message shown as preview. */
  readonly sendAck?: OutgoingPreview
  /** Timed messages have expired: the chat replaces an older version whatever that one shows. */
  readonly authoritative?: boolean
}

export class ChatChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    /** As it is stored now. */
    readonly chat: Chat,
    readonly reason: ChatChangeReason = {},
  ) {
    super()
  }
}

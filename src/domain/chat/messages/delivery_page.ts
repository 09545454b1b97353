import type { Conversation } from '../chats/conversation'

/** Describes a page of messages that have waited on the server for this device. */
export interface DeliveryPage extends Conversation {
  /** Where the next page begins; null if this is the last one. */
  readonly continuation: string | null
  readonly firstMessageId: string | null
  /** With this page, all messages up to this message have arrived. */
  readonly throughMessageId: string | null
  /** The server knows that all messages up to this one have arrived. */
  readonly frontier: string | null
}

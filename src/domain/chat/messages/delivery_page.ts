import type { Conversation } from '../chats/conversation'

/** What a page of messages that waited on the server says besides them. */
export interface DeliveryPage extends Conversation {
  /** Where the next page begins; null when this was the last one. */
  readonly continuation: string | null
  readonly firstMessageId: string | null
  /** Everything up to here has arrived with this page. */
  readonly throughMessageId: string | null
  /** The server knows that everything up to here has arrived. */
  readonly frontier: string | null
}

import type { DeliveryPage } from './delivery_page'
import type { PrivateMessage } from './private_message'

export interface PersistedMessage {
  /** False for a message that was here already: what it brought that is new is in the stored one now. */
  readonly inserted: boolean
  /** As it is stored. */
  readonly message: PrivateMessage
}

/**
 * Stores what the server sends, with its chats, however often and in whatever order: also own messages from other
 * devices. All of it is stored, or nothing. What was deleted or cleared on this device does not come back.
 */
export abstract class IncomingMessageRepository {
  abstract persistIncoming(
    accountId: string,
    messages: readonly PrivateMessage[],
  ): Promise<PersistedMessage[]>
  /** Together with what the page says of the delivery; nothing when `isCurrent` has turned false. */
  abstract persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessage[]>
}

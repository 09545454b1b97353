import type { DeliveryPage } from './delivery_page'
import type { PrivateMessage } from './private_message'

export interface PersistedMessage {
  /** False if the message was stored before. Its new details were added to the stored message. */
  readonly inserted: boolean
  /** The message as it is stored now. */
  readonly message: PrivateMessage
}

/**
 * Stores messages from the server, including own ones from other devices, and updates their chats. Messages may come
 * repeatedly and in any order. Each call stores all of them or none. Those that were deleted or cleared on this device
 * do not come back.
 */
export abstract class IncomingMessageRepository {
  abstract persistIncoming(
    accountId: string,
    messages: readonly PrivateMessage[],
  ): Promise<PersistedMessage[]>
  /**
   * Also stores how far the delivery has come. Throws and stores nothing if `isCurrent` has returned false, or while
   * the server still has to be told that the conversation was cleared.
   */
  abstract persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessage[]>
}

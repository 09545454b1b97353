import type { DeliveryPage } from '@/domain/entities/private_messages/delivery_page'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'

export interface PersistedMessage {
  /** False for a message that was here already: what it brought that is new is in the stored one now. */
  readonly inserted: boolean
  /** As it is stored. One that was deleted or cleared here is not stored again and has `isDeleted`. */
  readonly message: PrivateMessage
}

/** Stores what the server sends, however often and in whatever order: also own messages from other devices. */
export abstract class IncomingMessageRepository {
  abstract persistIncoming(message: PrivateMessage): Promise<PersistedMessage>
  /** All or none. Those that were deleted or cleared here are left out of the answer. */
  abstract persistIncomingBatch(
    accountId: string,
    messages: readonly PrivateMessage[],
  ): Promise<PersistedMessage[]>
  /**
   * The messages of a page together with what it says of the delivery: all, or nothing when `isCurrent` has turned
   * false.
   */
  abstract persistDeliveryPage(
    page: DeliveryPage,
    messages: readonly PrivateMessage[],
    isCurrent: () => boolean,
  ): Promise<PersistedMessage[]>
}

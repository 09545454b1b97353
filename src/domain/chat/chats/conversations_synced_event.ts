import { DomainEvent } from '@/domain/events/domain_event'
import type { Chat } from './chat'

/** Part of the account's list of conversations is as on the server now. */
export class ConversationsSyncedFromServerEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    /** As they are stored. */
    readonly chats: readonly Chat[],
    readonly news: {
      /** More will follow by itself. */
      readonly hasMore: boolean
      /** The server has more conversations than were fetched. */
      readonly serverHasMore: boolean
      /** Some of these have messages that wait for this device. */
      readonly hasMorePendingDelivery: boolean
    },
  ) {
    super()
  }
}

import { DomainEvent } from '@/domain/events/domain_event'

/** Part of the account's list of conversations is as on the server now. */
export class ConversationsSyncedFromServerEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly news: {
      /** More will follow by itself. */
      readonly hasMore: boolean
      /** The server has more conversations than were fetched. */
      readonly serverHasMore: boolean
    },
  ) {
    super()
  }
}

import { DomainEvent } from '@/domain/events/domain_event'

/** Part of the account's list of conversations was updated from the server, or the end of the list was reached. */
export class ConversationsSyncedFromServerEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly news: {
      /** More conversations follow automatically. */
      readonly hasMore: boolean
      /** The server has more conversations than were fetched. */
      readonly serverHasMore: boolean
    },
  ) {
    super()
  }
}

import { DomainEvent } from '@/domain/events/domain_event'

/** A coach and an athlete have begun or ended to work together in a sport, by what the account has done here. */
export class RelationshipChangedEvent extends DomainEvent {
  constructor(
    readonly accountId: string,
    readonly categoryId: string,
  ) {
    super()
  }
}

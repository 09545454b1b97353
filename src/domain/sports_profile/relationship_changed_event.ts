import { DomainEvent } from '@/domain/events/domain_event'

/**
 * The account has accepted a coach or athlete, or ended a relationship. Also published if the request has failed,
 * because the service may have carried it out.
 */
export class RelationshipChangedEvent extends DomainEvent {
  constructor(
    readonly accountId: string,
    readonly categoryId: string,
  ) {
    super()
  }
}

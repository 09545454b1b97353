import { DomainEvent } from '@/domain/events/domain_event'

/** The account has asked somebody to become its coach or athlete, and now waits for the answer. */
export class RelationshipRequestedEvent extends DomainEvent {
  constructor(readonly accountId: string) {
    super()
  }
}

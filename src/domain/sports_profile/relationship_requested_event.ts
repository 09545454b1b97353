import { DomainEvent } from '@/domain/events/domain_event'

/** The account has asked somebody to work together, and waits for the answer. */
export class RelationshipRequestedEvent extends DomainEvent {
  constructor(readonly accountId: string) {
    super()
  }
}

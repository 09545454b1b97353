import { DomainEvent } from '@/domain/events/domain_event'

/** What the account sees of another user is no longer the same. */
export class UserPresenceChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly userId: string,
  ) {
    super()
  }
}

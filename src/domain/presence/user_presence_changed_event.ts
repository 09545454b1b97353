import { DomainEvent } from '@/domain/events/domain_event'

/** Something that the account sees of another user has changed, for example whether they are online. */
export class UserPresenceChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly userId: string,
  ) {
    super()
  }
}

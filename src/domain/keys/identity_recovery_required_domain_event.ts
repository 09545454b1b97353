import { DomainEvent } from '@/domain/events/domain_event'

/** Another device has given the account a newer key than this device holds. */
export class IdentityRecoveryRequiredDomainEvent extends DomainEvent {
  constructor(readonly forUserId: string) {
    super()
  }
}

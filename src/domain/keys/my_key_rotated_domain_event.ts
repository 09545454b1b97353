import { DomainEvent } from '@/domain/events/domain_event'

/** The account's key pair on this device has changed, or the service has registered it. */
export class MyKeyRotatedDomainEvent extends DomainEvent {
  constructor(readonly forUserId: string) {
    super()
  }
}

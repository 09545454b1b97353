import { DomainEvent } from '@/domain/events/domain_event'

/** The account has another key pair than before. */
export class MyKeyRotatedDomainEvent extends DomainEvent {
  constructor(readonly forUserId: string) {
    super()
  }
}

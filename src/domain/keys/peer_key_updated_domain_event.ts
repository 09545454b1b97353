import { DomainEvent } from '@/domain/events/domain_event'

/** A peer's latest key has been fetched, because the known one was missing or seemed outdated. */
export class PeerKeyUpdatedDomainEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly version: number,
  ) {
    super()
  }
}

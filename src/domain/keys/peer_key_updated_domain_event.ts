import { DomainEvent } from '@/domain/events/domain_event'

/** A newer key of a peer is known. */
export class PeerKeyUpdatedDomainEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly version: number,
  ) {
    super()
  }
}

import { DomainEvent } from '@/domain/events/domain_event'

/** The account has blocked a peer, or no longer does. */
export class OwnBlockChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly blocked: boolean,
  ) {
    super()
  }
}

/** A peer has blocked the account, or no longer does. */
export class PeerBlockChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly blocked: boolean,
  ) {
    super()
  }
}

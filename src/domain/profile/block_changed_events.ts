import { DomainEvent } from '@/domain/events/domain_event'

/** The account has blocked or unblocked a peer. */
export class OwnBlockChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly blocked: boolean,
  ) {
    super()
  }
}

/** A peer has blocked or unblocked the account. */
export class PeerBlockChangedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly blocked: boolean,
  ) {
    super()
  }
}

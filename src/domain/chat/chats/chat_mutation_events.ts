import { DomainEvent } from '@/domain/events/domain_event'

/** The server has cleared or deleted a conversation as a whole, and so has this device. */
export class ChatMutationAppliedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
  ) {
    super()
  }
}

/** The server has refused a change of the user's for good. */
export class ChatMutationFailedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly code: string,
  ) {
    super()
  }
}

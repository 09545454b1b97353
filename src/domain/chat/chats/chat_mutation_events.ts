import { DomainEvent } from '@/domain/events/domain_event'

/** Messages of a conversation were edited or removed, here or elsewhere. */
export class ChatMutationAppliedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly messageIds: readonly string[],
    /** It was cleared or deleted as a whole. */
    readonly conversationLevel: boolean,
  ) {
    super()
  }
}

/** The conversation is gone from the list. */
export class ChatDeletedEvent extends DomainEvent {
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

import { DomainEvent } from '@/domain/events/domain_event'
import type { PrivateMessage } from './private_message'
import type { OrdinarySeenRange } from './seen_receipt_repository'

/** A peer's message has arrived that was not here before. */
export class PrivateMessageReceivedEvent extends DomainEvent {
  constructor(readonly message: PrivateMessage) {
    super()
  }

  get forUserId(): string {
    return this.message.userAccountId
  }
}

/** Messages have come, and the device is too full to store them. */
export class NoRoomForMessagesEvent extends DomainEvent {}

/** Messages of one peer that had waited for this device are stored. */
export class SyncOfflinePrivateMessagesEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly senderUserId: string,
    readonly messages: readonly PrivateMessage[],
  ) {
    super()
  }
}

/** The peer is just doing something: a `MessageActionType`, as it came. */
export class PrivateMessageActionReceivedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly senderUserId: string,
    readonly type: string,
  ) {
    super()
  }
}

/** The peer has seen a timed message of the account, which starts its time. */
export class PrivateMessageReceivedSeenEvent extends DomainEvent {
  constructor(readonly message: PrivateMessage) {
    super()
  }

  get forUserId(): string {
    return this.message.userAccountId
  }
}

/** The user has seen timed messages of a peer. */
export class PrivateMessageSeenEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly senderUserId: string,
    readonly messageIds: readonly string[],
  ) {
    super()
  }
}

/** Ordinary messages were seen, by the account or by its peer. */
export class OrdinarySeenRangeAppliedEvent extends DomainEvent {
  constructor(
    readonly range: OrdinarySeenRange,
    readonly seenDateTime: number,
    /** It was seen here, and the server still has to hear of it. */
    readonly pending = false,
  ) {
    super()
  }

  get forUserId(): string {
    return this.range.forUserId
  }

  get peerId(): string {
    const { forUserId, senderUserId, receiverUserId } = this.range
    return forUserId === senderUserId ? receiverUserId : senderUserId
  }
}

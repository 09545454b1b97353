import { DomainEvent } from '@/domain/events/domain_event'
import type { PrivateMessage } from './private_message'
import type { OrdinarySeenRange } from './seen_receipt_repository'

/** A new message of a peer has arrived. */
export class PrivateMessageReceivedEvent extends DomainEvent {
  constructor(readonly message: PrivateMessage) {
    super()
  }

  get forUserId(): string {
    return this.message.userAccountId
  }
}

/** Messages could not be stored, because there is no space left on the device. */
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

/** The peer is doing something, such as typing. `type` should name a `MessageActionType`, but has not been checked. */
export class PrivateMessageActionReceivedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly senderUserId: string,
    readonly type: string,
  ) {
    super()
  }
}

/** The peer has seen a timed message of the account, so the message's lifetime has begun. */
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

/** Messages that are not timed were seen, by the account or by its peer. */
export class OrdinarySeenRangeAppliedEvent extends DomainEvent {
  constructor(
    readonly range: OrdinarySeenRange,
    readonly seenDateTime: number,
    /** The messages were seen on this device, and the server still has to be told. */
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

import type { Conversation } from '../chats/conversation'
import type { TimedChange } from '../chats/timed_change'

export interface TimedChangeOptions {
  /** The server vouches for the change, so it also counts for a message that has not come yet. */
  readonly isVerified: boolean
  /** Asked before the change is stored for good. */
  readonly isCurrent: () => boolean
}

/** What becomes of timed messages. It throws what goes wrong, after reporting it. */
export abstract class TimedMessageRepository {
  /** False for a change that does not fit the message, or comes too late for it. */
  abstract apply(
    conversation: Conversation,
    change: TimedChange,
    options: TimedChangeOptions,
  ): Promise<boolean>
  /**
   * Removes up to 100 messages whose time is over. Answers the ids of the removed ones by their peers: while there are
   * any, there may be more.
   */
  abstract removeExpired(accountId: string): Promise<ReadonlyMap<string, readonly string[]>>
  /** When the time of the next message is over; null while none is running. */
  abstract nextExpiry(accountId: string): Promise<number | null>
}

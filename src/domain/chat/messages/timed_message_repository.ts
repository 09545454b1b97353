import type { Conversation } from '../chats/conversation'
import type { TimedChange } from '../chats/timed_change'

export interface TimedChangeOptions {
  /** The server vouches for the change, so it also applies to a message that has not arrived yet. */
  readonly isVerified: boolean
  /** Called before the change is committed. If it returns false, nothing is stored. */
  readonly isCurrent: () => boolean
}

/** Changes and removes timed messages. Errors are reported and thrown. */
export abstract class TimedMessageRepository {
  /** Returns false if the change has no effect now, for example because the message has expired. */
  abstract apply(
    conversation: Conversation,
    change: TimedChange,
    options: TimedChangeOptions,
  ): Promise<boolean>
  /**
   * Removes up to 100 expired messages, and returns their ids by the peer's id. Unless the result is empty, more may be
   * left.
   */
  abstract removeExpired(accountId: string): Promise<ReadonlyMap<string, readonly string[]>>
  /** Returns when the next message expires; null if no lifetime has begun. */
  abstract nextExpiry(accountId: string): Promise<number | null>
}

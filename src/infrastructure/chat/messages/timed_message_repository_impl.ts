/*
 * Applies the peer's edits and deletions to timed messages, and removes those whose time is over.
 * The class holds no message state: it takes the time from the clock and hands the actual work to
 * `change_work` through `database.perform`, while `TimedMessageDao` answers the plain reads. Every
 * public operation goes through `run`, so that the guard observes it under its own name.
 */
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { TimedChange } from '@/domain/chat/chats/timed_change'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import {
  type TimedChangeOptions,
  TimedMessageRepository,
} from '@/domain/chat/messages/timed_message_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { whileCurrent } from '@/platform/promises/while_current'
import { applyTimedChange, removeExpiredMessages } from '../changes/change_work'
import { type ExpiredMessage, TimedMessageDao } from '../changes/timed_message_dao'

export class TimedMessageRepositoryImpl extends TimedMessageRepository {
  private readonly messages: TimedMessageDao

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.messages = new TimedMessageDao(database)
  }

  async apply(
    conversation: Conversation,
    change: TimedChange,
    { isVerified, isCurrent }: TimedChangeOptions,
  ): Promise<boolean> {
    // An id without a valid position is answered with false before any transaction is opened.
    if (!MessagePosition.keyOrNull(change.messageId)) return false
    const still = whileCurrent(isCurrent)
    const input = { conversation, change, isVerified }
    // `still` has to stay inside the transaction. When `isCurrent` answers false it rejects, and
    // the rejection undoes what the work has written; around the transaction it would come after
    // the commit.
    return this.run('apply', () =>
      this.database.transaction(() =>
        still(this.database.perform(applyTimedChange, { input, now: this.time.now() })),
      ),
    )
  }

  removeExpired(accountId: string): Promise<ReadonlyMap<string, readonly string[]>> {
    return this.run('removeExpired', async () => {
      // One reading of the clock serves both the search and the removal, so both judge expiry by
      // the same moment.
      const now = this.time.now()
      const ids = (await this.messages.expired(accountId, now)).map(({ id }) => id)
      // Without expired messages the removal is not started at all, which keeps frequent calls
      // cheap.
      if (ids.length === 0) return new Map()
      // `ids` are the ids of the rows, whereas the answer holds message ids. It is built from what
      // the removal reports, not from the search before it.
      return byPeer(await this.database.perform(removeExpiredMessages, { input: { accountId, ids }, now }))
    })
  }

  nextExpiry(accountId: string): Promise<number | null> {
    return this.run('nextExpiry', () => this.messages.nextExpiry(accountId))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `TimedMessageRepository.${operation}`)
  }
}

/**
 * Groups message ids by peer and keeps their order: m1 of p, m2 of q and m3 of p become p with m1
 * and m3, and q with m2.
 */
function byPeer(messages: readonly ExpiredMessage[]): Map<string, string[]> {
  const peers = new Map<string, string[]>()
  for (const { peerId, messageId } of messages) peers.set(peerId, [...(peers.get(peerId) ?? []), messageId])
  return peers
}

import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { whileCurrent } from '@/core/helpers/while_current'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { TimedChange } from '@/domain/entities/chat/timed_change'
import {
  type TimedChangeOptions,
  TimedMessageRepository,
} from '@/domain/repositories/timed_message_repository'
import { MessagePosition } from '@/domain/value_objects/message_position'
import type { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import {
  applyTimedChange,
  removeExpiredMessages,
} from '@/infrastructure/data_sources/local/database/daos/chat_changes/change_work'
import {
  type ExpiredMessage,
  TimedMessageDao,
} from '@/infrastructure/data_sources/local/database/daos/chat_changes/timed_message_dao'
import { type ReplyRemovals, removalOf } from './reply_removals'

export class TimedMessageRepositoryImpl extends TimedMessageRepository {
  private readonly messages: TimedMessageDao

  constructor(
    private readonly database: AppDatabase,
    private readonly removals: ReplyRemovals,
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
    if (!MessagePosition.keyOrNull(change.messageId)) return false
    const still = whileCurrent(isCurrent)
    const removal = removalOf(conversation.peerId, [change.messageId])
    let isApplied = false
    await this.run('apply', () =>
      this.removals.announce(
        conversation.accountId,
        change.action === 'delete' ? [removal] : [],
        async () => {
          const input = { conversation, change, isVerified }
          const now = this.time.now()
          isApplied = await this.database.transaction(() =>
            still(this.database.perform(applyTimedChange, { input, now })),
          )
          return isApplied ? [removal] : []
        },
      ),
    )
    return isApplied
  }

  async removeExpired(accountId: string, localId?: number): Promise<ReadonlyMap<string, readonly string[]>> {
    let removed = new Map<string, string[]>()
    await this.run('removeExpired', async () => {
      const now = this.time.now()
      const expired = await this.messages.expired(accountId, now, localId ?? null)
      if (expired.length === 0) return
      await this.removals.announce(accountId, removalsOf(byPeer(expired)), async () => {
        const ids = expired.map(({ id }) => id)
        removed = byPeer(
          await this.database.perform(removeExpiredMessages, { input: { accountId, ids }, now }),
        )
        return removalsOf(removed)
      })
    })
    return removed
  }

  nextExpiry(accountId: string): Promise<number | null> {
    return this.run('nextExpiry', () => this.messages.nextExpiry(accountId))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `TimedMessageRepository.${operation}`)
  }
}

function byPeer(messages: readonly ExpiredMessage[]): Map<string, string[]> {
  const peers = new Map<string, string[]>()
  for (const { peerId, messageId } of messages) peers.set(peerId, [...(peers.get(peerId) ?? []), messageId])
  return peers
}

function removalsOf(messageIds: ReadonlyMap<string, readonly string[]>) {
  return Array.from(messageIds, ([peerId, ids]) => removalOf(peerId, ids))
}

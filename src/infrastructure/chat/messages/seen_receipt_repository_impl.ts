import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  type OrdinarySeenRange,
  type OutgoingTimedSeen,
  type OutgoingTimedSeenResult,
  SeenReceiptRepository,
} from '@/domain/chat/messages/seen_receipt_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { DeliveryReceiptDao } from '../delivery/delivery_receipt_dao'
import { applySeenRange, applyTimedSeen, markSeen } from './message_work'
import type { PrivateMessageReader } from './private_message_reader'
import { SeenReceiptDao } from './seen_receipt_dao'

export class SeenReceiptRepositoryImpl extends SeenReceiptRepository {
  private readonly receipts: SeenReceiptDao
  private readonly deliveries: DeliveryReceiptDao

  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.receipts = new SeenReceiptDao(database)
    this.deliveries = new DeliveryReceiptDao(database)
  }

  markSingleMessageSeen(
    conversation: Conversation,
    messageId: string,
    seenAt: number,
  ): Promise<PrivateMessage | null> {
    return this.run('markSingleMessageSeen', async () => {
      const input = { ...conversation, messageId, seenAt }
      return this.reader.readOrNull(await this.database.perform(markSeen, { input, now: this.time.now() }))
    })
  }

  applyOutgoingTimedSeen(receipt: OutgoingTimedSeen): Promise<OutgoingTimedSeenResult> {
    return this.run('applyOutgoingTimedSeen', async () => {
      const result = await this.database.perform(applyTimedSeen, { input: receipt, now: this.time.now() })
      return result.outcome === 'applied' ? { ...result, message: this.reader.read(result.message) } : result
    })
  }

  applyOrdinarySeenRange(
    range: OrdinarySeenRange,
    seenAt: number,
    options?: { queue?: boolean; offlineJump?: boolean },
  ): Promise<number> {
    return this.run('applyOrdinarySeenRange', () =>
      this.database.perform(applySeenRange, { input: { range, seenAt, options }, now: this.time.now() }),
    )
  }

  pendingDeliveries(accountId: string): Promise<{ id: string; peer: string }[]> {
    return this.run('pendingDeliveries', () => this.deliveries.pending(accountId))
  }

  acknowledgeDeliveries(accountId: string, messageIds: readonly string[]): Promise<void> {
    return this.run('acknowledgeDeliveries', () =>
      this.deliveries.acknowledge(accountId, messageIds, this.time.now()),
    )
  }

  pendingTimedSeen(accountId: string): Promise<{ id: string; peer: string }[]> {
    return this.run('pendingTimedSeen', () => this.receipts.pendingTimedSeen(accountId))
  }

  markSeenSynced(accountId: string, messageIds: readonly string[]): Promise<void> {
    return this.run('markSeenSynced', () =>
      this.receipts.markSeenSynced(accountId, messageIds, this.time.now()),
    )
  }

  pendingOrdinarySeen(accountId: string): Promise<{ from: string; to: string; peer: string }[]> {
    return this.run('pendingOrdinarySeen', () => this.receipts.pendingOrdinarySeen(accountId))
  }

  acknowledgeOrdinarySeen(conversation: Conversation, from: string, to: string): Promise<void> {
    return this.run('acknowledgeOrdinarySeen', () =>
      this.receipts.acknowledgeOrdinarySeen(conversation, from, to),
    )
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `SeenReceiptRepository.${operation}`)
  }
}

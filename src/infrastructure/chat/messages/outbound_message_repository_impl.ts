import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { TextKey } from '@/core/texts/text_table'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { MessageStatus } from '@/domain/chat/messages/message_status'
import {
  type OutboundDraft,
  OutboundMessageRepository,
  type OutboundSendClaim,
  type SendAck,
  type SendAckResult,
} from '@/domain/chat/messages/outbound_message_repository'
import type { PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { unfinishedUploadKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { refreshPreview } from '../chats/chat_work'
import { UnacknowledgedMessageDao } from '../delivery/unacknowledged_message_dao'
import { confirmSend } from './message_work'
import { discardDraft, OutboundMessageDao, rejectDraft } from './outbound_message_dao'
import type { PrivateMessageReader } from './private_message_reader'

export class OutboundMessageRepositoryImpl extends OutboundMessageRepository {
  private readonly drafts: OutboundMessageDao
  private readonly unacknowledged: UnacknowledgedMessageDao
  private readonly records: AccountRecords

  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.drafts = new OutboundMessageDao(database)
    this.unacknowledged = new UnacknowledgedMessageDao(database)
    this.records = new AccountRecords(database)
  }

  getSendingMessages(accountId: string): Promise<PrivateMessage[]> {
    return this.run('getSendingMessages', async () =>
      (await this.drafts.getSendingMessages(accountId)).map((row) => this.reader.read(row)),
    )
  }

  claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim> {
    return this.run('claimOutboundSend', () => this.drafts.claimOutboundSend(draft))
  }

  transitionOutboundDraft(
    draft: OutboundDraft,
    expected: MessageStatus,
    next: MessageStatus,
  ): Promise<boolean> {
    return this.run('transitionOutboundDraft', () =>
      this.database.transaction(async () => {
        const isMoved = await this.drafts.transitionOutboundDraft(draft, expected, next)
        if (isMoved && next === 'failed') await this.refreshChat(draft)
        return isMoved
      }),
    )
  }

  failWithoutQuote(draft: OutboundDraft): Promise<boolean> {
    return this.run('failWithoutQuote', () =>
      this.database.transaction(async () => {
        const isFailed = await this.drafts.failWithoutQuote(draft)
        if (isFailed) await this.refreshChat(draft)
        return isFailed
      }),
    )
  }

  noteFileArrived(accountId: string, localId: number): Promise<PrivateMessage | null> {
    return this.run('noteFileArrived', () =>
      this.database.transaction(async () => {
        await this.records.delete(accountId, unfinishedUploadKeyPrefix + localId)
        return this.reader.readOrNull(await this.drafts.noteFileArrived(accountId, localId))
      }),
    )
  }

  claimFailedForRetry(
    accountId: string,
    localId: number,
    { isFileThere = false } = {},
  ): Promise<PrivateMessage | null> {
    return this.run('claimFailedForRetry', () =>
      this.database.transaction(async () => {
        const message = this.reader.readOrNull(
          await this.drafts.claimFailedForRetry(accountId, localId, { isFileThere }),
        )
        if (!message) return null
        const mustFileGo = message.type !== 'text' && !isFileThere
        if (mustFileGo) await this.records.putText(accountId, unfinishedUploadKeyPrefix + localId, '0')
        await this.refreshChat(conversationOf(message))
        return message
      }),
    )
  }

  rejectOptimisticSend(draft: OutboundDraft, messageKey: TextKey): Promise<boolean> {
    return this.run('rejectOptimisticSend', () =>
      this.database.perform(rejectDraft, { draft, messageKey, now: this.time.now() }),
    )
  }

  discardDraft(draft: OutboundDraft, expected?: MessageStatus): Promise<boolean> {
    return this.run('discardDraft', () =>
      this.database.perform(discardDraft, { draft, expected, now: this.time.now() }),
    )
  }

  confirmSendAck(ack: SendAck): Promise<SendAckResult> {
    return this.run('confirmSendAck', async () => {
      const result = await this.database.perform(confirmSend, { input: ack, now: this.time.now() })
      return 'message' in result ? { ...result, message: this.reader.read(result.message) } : result
    })
  }

  getPendingServerOutBox(accountId: string): Promise<PendingMessageGap[]> {
    return this.run('getPendingServerOutBox', () => this.unacknowledged.getPendingMessageGaps(accountId))
  }

  getPendingLocalIdsInGap(
    conversation: Conversation,
    startLocalId: number | null,
    endLocalId: number | null,
  ): Promise<number[]> {
    return this.run('getPendingLocalIdsInGap', () =>
      this.unacknowledged.getPendingLocalIdsInGap(conversation, startLocalId, endLocalId),
    )
  }

  getTakenBack(accountId: string): Promise<{ receiverId: string; localId: number }[]> {
    return this.run('getTakenBack', () => this.unacknowledged.getTakenBack(accountId))
  }

  markReconciliationMissing(conversation: Conversation, localIds: readonly number[]): Promise<number[]> {
    return this.run('markReconciliationMissing', () =>
      this.database.transaction(async () => {
        const failed = await this.unacknowledged.markReconciliationMissing(conversation, localIds)
        if (failed.length > 0) await this.refreshChat(conversation)
        return failed
      }),
    )
  }

  private async refreshChat({ accountId, peerId }: Conversation): Promise<void> {
    await this.database.perform(refreshPreview, { input: { accountId, peerId }, now: this.time.now() })
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `OutboundMessageRepository.${operation}`)
  }
}

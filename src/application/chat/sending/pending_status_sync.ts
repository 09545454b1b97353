import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import { GatedWork } from '@/application/socket/gated_work'
import type { SyncServices } from '@/application/socket/sync_services'
import type { JsonRecord } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import type { PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendingEvent,
} from '@/domain/chat/messages/sending_events'
import { whileCurrent } from '@/platform/promises/while_current'
import { CreateSessionId } from '../catching_up/create_session_id'
import { readSyncPendingStatus, type SyncPendingStatus } from '../catching_up/models/sync_pending_status'
import type { ReceivedSeenPrivateMessageUseCase } from '../messages/received_seen_private_message_use_case'
import type { SendSuccessMessageUseCase } from '../messages/send_success_message_use_case'
import { eachByItself } from './each_by_itself'
import { describeBound, mergeGaps } from './pending_status_question'

interface PendingStatusServices extends SyncServices {
  readonly messages: OutboundMessageRepository
  readonly conversations: Pick<ConversationSyncRepository, 'databaseNamespace'>
  readonly sent: Pick<SendSuccessMessageUseCase, 'call'>
  readonly seen: Pick<ReceivedSeenPrivateMessageUseCase, 'applyOrdinaryRange'>
}

/**
 * Asks the service what became of messages that were sent but never acknowledged: for example on each connection, and
 * when an acknowledgement does not come.
 */
export class PendingStatusSync extends AccountWorkers<AccountPendingStatus> {
  constructor(services: PendingStatusServices) {
    super(services.accounts, (account) => new AccountPendingStatus(account, services))
  }

  /**
   * Resolves when the service has been asked about all unacknowledged messages, and its answers are applied, or when
   * that is not possible now.
   */
  async ask(accountId: string): Promise<void> {
    await this.of(accountId)?.asking.run()
  }
}

const mostKeys = 1000
const mostGaps = 30
/** The most requests for one question, which the service can answer in parts. */
const mostRounds = 20

/** How often a lost message is sent again. If it is lost once more, the message itself seems to be the reason. */
const mostLosses = 2

class AccountPendingStatus {
  readonly asking: GatedWork
  /** How often each message was sent and did not arrive, by its local id. */
  private readonly losses = new Map<number, number>()

  constructor(
    private readonly account: SocketAccount,
    private readonly services: PendingStatusServices,
  ) {
    this.asking = new GatedWork(services, account, 'PendingStatusSync', () => this.askAll())
  }

  close(): void {
    this.asking.close()
  }

  /** Returns whether the service has to be asked about some messages again. */
  private async askAll(): Promise<boolean> {
    const { conversations, guard, messages } = this.services
    const still = whileCurrent(() => this.asking.isOpen)
    const gaps = mergeGaps(await still(messages.getPendingServerOutBox(this.account.id)))
    const takenBack = await still(messages.getTakenBack(this.account.id))
    if (gaps.length === 0 && takenBack.length === 0) return false
    const namespace = await still(conversations.databaseNamespace(this.account.id))
    const ask = async (receiverId: string) => {
      const ofReceiver = gaps.filter((gap) => gap.receiverId === receiverId)
      for (let i = 0; i < ofReceiver.length; i += mostGaps)
        await still(this.askAbout(receiverId, ofReceiver.slice(i, i + mostGaps), namespace))
      const localIds = takenBack.filter((one) => one.receiverId === receiverId).map(({ localId }) => localId)
      if (localIds.length > 0) await still(this.askAbout(receiverId, [], namespace, localIds))
    }
    const receivers = new Set([...gaps, ...takenBack].map(({ receiverId }) => receiverId))
    return !(await eachByItself(receivers, ask, (error) => guard.capture(error, 'PendingStatusSync')))
  }

  private async askAbout(
    receiverUserId: string,
    gaps: readonly PendingMessageGap[],
    clientKeyNamespace: string,
    localIds: readonly number[] = [],
  ): Promise<void> {
    const { messages, questions, turns } = this.services
    const conversation = { accountId: this.account.id, peerId: receiverUserId }
    const keys = new Set(localIds.slice(0, mostKeys))
    for (const { start, end } of gaps) {
      const inGap = await messages.getPendingLocalIdsInGap(
        conversation,
        start?.localId ?? null,
        end?.localId ?? null,
      )
      for (const key of inGap) if (keys.size < mostKeys) keys.add(key)
    }
    const ranges = gaps.map(({ start, end }) => ({ start: describeBound(start), end: describeBound(end) }))
    let request: JsonRecord | null = { clientKeys: [...keys], messages: ranges }
    for (let round = 0; request && round < mostRounds; round++) {
      const sessionId = CreateSessionId.newSession(this.account.id)
      const answer = await questions.ask({
        event: 'sync.pending.messages.request',
        payload: { ...request, sessionId, receiverUserId, clientKeyNamespace },
        repeated: ['sessionId', 'receiverUserId'],
        patience: 10_000,
      })
      const status = readSyncPendingStatus(clientKeyNamespace)(answer)
      if (status) await turns.take(() => this.settle(receiverUserId, status, clientKeyNamespace))
      request = status?.nextRequest ?? null
    }
  }

  private async settle(
    receiverId: string,
    { messages, missingKeys }: SyncPendingStatus,
    clientKeyNamespace: string,
  ): Promise<void> {
    const { sent, seen } = this.services
    const accountId = this.account.id
    for (const { clientKey: localId, messageId, sendDateTime: sentAt, seenDateTime } of messages) {
      const ack = { accountId, localId, messageId, sentAt, receiverId, clientKeyNamespace }
      const outcome = await sent.call(ack)
      if (seenDateTime === null || (outcome !== 'confirmed' && outcome !== 'matching')) continue
      const range = { forUserId: accountId, senderUserId: accountId, receiverUserId: receiverId }
      await seen.applyOrdinaryRange(
        { ...range, fromMessageId: messageId, toMessageId: messageId },
        seenDateTime,
      )
    }
    await this.sendAgain({ accountId, peerId: receiverId }, missingKeys)
  }

  /** Sends messages again that the service never received. If they are lost too often, they are marked as failed. */
  private async sendAgain(conversation: Conversation, localIds: readonly number[]): Promise<void> {
    const { messages, events } = this.services
    const { accountId } = conversation
    const failed: number[] = []
    for (const localId of await messages.markReconciliationMissing(conversation, localIds)) {
      const losses = (this.losses.get(localId) ?? 0) + 1
      this.losses.set(localId, losses)
      const message =
        losses > mostLosses
          ? null
          : await messages.claimFailedForRetry(accountId, localId, { isFileThere: true })
      if (message) events.publish(new PrivateMessageSendingEvent(message))
      else failed.push(localId)
    }
    if (failed.length > 0) events.publish(new PrivateMessageSendFailedEvent(accountId, failed))
  }
}

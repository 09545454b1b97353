import { filter, map, merge } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import type { EventGateService } from '@/application/socket/event_gate'
import { GatedWork } from '@/application/socket/gated_work'
import type { SendTransport } from '@/application/socket/send_transport'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { Guard } from '@/core/errors/guard'
import { TransportException } from '@/core/exceptions/transport_exception'
import type { JsonRecord } from '@/core/json/json_reader'
import {
  OrdinarySeenRangeAppliedEvent,
  PrivateMessageReceivedEvent,
  PrivateMessageSeenEvent,
  SyncOfflinePrivateMessagesEvent,
} from '@/domain/chat/messages/receiving_events'
import type { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'
import { whileCurrent } from '@/platform/promises/while_current'
import type { ChatCooldownService } from './chat_cooldown_service'

interface ReceiptServices {
  readonly receipts: SeenReceiptRepository
  readonly cooldowns: ChatCooldownService
  readonly transport: SendTransport
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  readonly gate: EventGateService
  readonly time: SecureTimeService
  readonly guard: Guard
}

/**
 * Tells the chat service which timed messages have arrived on this device, and which messages were seen. The pending
 * receipts are stored with the messages, so none is lost without a connection. Events are only the signal to look for
 * them.
 */
export class ReceiptSender extends AccountWorkers<AccountReceipts> {
  constructor(services: ReceiptServices, events: DomainEventStream) {
    super(services.accounts, (account) => new AccountReceipts(account, services))
    const isTimed = ({ ttlSeconds }: { ttlSeconds: number | null }) => ttlSeconds !== null
    merge(
      events.on(PrivateMessageReceivedEvent).pipe(filter(({ message }) => isTimed(message))),
      events.on(SyncOfflinePrivateMessagesEvent).pipe(filter(({ messages }) => messages.some(isTimed))),
      events.on(PrivateMessageSeenEvent),
      events.on(OrdinarySeenRangeAppliedEvent).pipe(filter(({ pending }) => pending)),
    )
      .pipe(map(({ forUserId }) => forUserId))
      .subscribe((accountId) => this.of(accountId)?.sending.run())
  }
}

interface Receipt {
  readonly event: string
  readonly payload: JsonRecord
  /** Notes that the service has accepted the receipt, so that it is not sent again. */
  readonly settle: () => Promise<void>
}

const mostInPacket = 100
const connectionDelay = 1_000
/** In milliseconds, before a refused or unanswered receipt is sent again. Doubles each time. */
const firstPause = 30_000
const longestPause = 3_600_000
/** A receipt that is refused for this reason is not sent again before the next start. All other refusals may pass. */
const finalRefusal = 'seen_range_too_large'

class AccountReceipts {
  readonly sending: GatedWork
  private readonly accountId: string
  /** Receipts that the service has refused or left unanswered, with the time at which they are sent again. */
  private readonly setAside = new Map<string, { readonly dueAt: number; readonly pause: number }>()

  constructor(
    account: SocketAccount,
    private readonly services: ReceiptServices,
  ) {
    this.accountId = account.id
    this.sending = new GatedWork(services, account, 'ReceiptSender.send', () => this.sendAll())
  }

  close(): void {
    this.sending.close()
  }

  private async sendAll(): Promise<void> {
    const still = whileCurrent(() => this.sending.isOpen)
    for (;;) {
      const cooldown = await still(this.services.cooldowns.remainingMs(this.accountId, 'receipts'))
      if (cooldown > 0) return this.sending.runLater(cooldown)
      const pending = await still(this.pending())
      const now = this.services.time.now()
      const waiting = pending.filter((receipt) => this.dueAt(receipt) <= now)
      if (waiting.length === 0) {
        const next = Math.min(...pending.map((receipt) => this.dueAt(receipt)))
        if (Number.isFinite(next)) this.sending.runLater(next - now)
        return
      }
      for (const receipt of waiting) if (!(await still(this.send(receipt)))) return
    }
  }

  /** Returns false if all other receipts have to wait, too. A later run then sends them. */
  private async send(receipt: Receipt): Promise<boolean> {
    const { transport, cooldowns } = this.services
    const { event, payload, settle } = receipt
    try {
      await transport.send({ topic: `user:${this.accountId}`, event, payload })
    } catch (error) {
      if (error instanceof TransportException) {
        this.sending.runLater(connectionDelay)
        return false
      }
      if (!(error instanceof SocketPushException)) throw error
      if (error.retryableRejection) {
        await cooldowns.record(this.accountId, 'receipts', error.retryAfterMs)
        this.sending.run()
        return false
      }
      this.postpone(receipt, !error.outcomeUnknown && error.reason === finalRefusal)
      return true
    }
    await settle()
    this.setAside.delete(keyOf(receipt))
    return true
  }

  private postpone(receipt: Receipt, isFinal: boolean): void {
    const key = keyOf(receipt)
    const pause = Math.min(2 * (this.setAside.get(key)?.pause ?? firstPause / 2), longestPause)
    this.setAside.set(key, {
      dueAt: isFinal ? Number.POSITIVE_INFINITY : this.services.time.now() + pause,
      pause,
    })
  }

  private dueAt(receipt: Receipt): number {
    return this.setAside.get(keyOf(receipt))?.dueAt ?? 0
  }

  private async pending(): Promise<Receipt[]> {
    const { accountId } = this
    const { receipts } = this.services
    const ranges = await receipts.pendingOrdinarySeen(accountId)
    const seen = await receipts.pendingTimedSeen(accountId)
    const seenIds = new Set(seen.map(({ id }) => id))
    const delivered = (await receipts.pendingDeliveries(accountId)).filter(({ id }) => !seenIds.has(id))
    return [
      ...ranges.map(({ from, to, peer }) => ({
        event: 'seen.range',
        payload: { peerUserId: peer, fromMessageId: from, toMessageId: to },
        settle: () => receipts.acknowledgeOrdinarySeen({ accountId, peerId: peer }, from, to),
      })),
      ...inPackets(seen).map(({ peer, ids }) => ({
        event: 'seen.message',
        payload: { messageIds: ids, senderUserId: peer },
        settle: async () => {
          await receipts.markSeenSynced(accountId, ids)
          // A message that was seen has also arrived.
          await receipts.acknowledgeDeliveries(accountId, ids)
        },
      })),
      ...inPackets(delivered).map(({ peer, ids }) => ({
        event: 'sync.delivery.messages.update',
        payload: {
          deliveredMessages: ids.map((messageId) => ({ messageId, senderUserId: peer })),
          isRead: false,
        },
        settle: () => receipts.acknowledgeDeliveries(accountId, ids),
      })),
    ]
  }
}

const keyOf = ({ event, payload }: Receipt) => event + JSON.stringify(payload)

/** Groups the ids by peer, with at most `mostInPacket` in each group. */
function inPackets(receipts: readonly { id: string; peer: string }[]): { peer: string; ids: string[] }[] {
  const packets: { peer: string; ids: string[] }[] = []
  for (const { id, peer } of receipts) {
    const open = packets.findLast((packet) => packet.peer === peer)
    if (open && open.ids.length < mostInPacket) open.ids.push(id)
    else packets.push({ peer, ids: [id] })
  }
  return packets
}

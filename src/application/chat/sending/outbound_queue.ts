import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import type { EventGateService } from '@/application/socket/event_gate'
import { GatedWork } from '@/application/socket/gated_work'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'
import { within } from '@/platform/promises/within'
import type { ReceiverKeyNews } from '../encryption/receiver_key_news'
import type { OutboundMessageProcessor } from './outbound_message_processor'

interface OutboundQueueServices {
  readonly messages: Pick<
    OutboundMessageRepository,
    'getSendingMessages' | 'getPendingServerOutBox' | 'getPendingLocalIdsInGap'
  >
  readonly processor: Pick<OutboundMessageProcessor, 'process'>
  readonly keyNews: Pick<ReceiverKeyNews, 'ask'>
  /** Finds out what has become of messages that left before. */
  readonly settle: (accountId: string) => Promise<void>
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  readonly gate: EventGateService
  readonly guard: Guard
}

/** Sends what the accounts have written, as soon as each one's way is open. */
export class OutboundQueue extends AccountWorkers<AccountQueue> {
  constructor(services: OutboundQueueServices, events: DomainEventStream) {
    super(services.accounts, (account) => new AccountQueue(account, services))
    events
      .on(PrivateMessageSendingEvent)
      .subscribe(({ message }) => this.of(message.userAccountId)?.add(message))
  }
}

const errorDelay = 15_000
const longestSettling = 3_000
/** Before it is asked again what has become of the messages that left before. */
const settlingPause = 1_000
/** So long a conversation waits for news of one message, and then goes on without it. */
const longestWait = 20_000

/**
 * What waits is a row in the database, read again whenever the way opens: nothing has to be brought back after a
 * restart. Memory knows only what is under way. Conversations do not wait for each other; within one, messages leave
 * in their order, and none overtakes another whose fate is unknown.
 */
class AccountQueue {
  private readonly underWay = new Set<number | null>()
  /** Those under way whose conversation is not ready for them yet. */
  private readonly waiting = new Set<PrivateMessage>()
  /** Those under way that have to go once more: they were thought lost before their answer came. */
  private readonly again = new Set<number | null>()
  /** The peers whose messages wait for an older one, which may be lost or has to be sent later. */
  private readonly heldUp = new Set<string>()
  /** The end of each conversation's work, by the peer. */
  private readonly tails = new Map<string, Promise<void>>()
  private readonly reading: GatedWork
  /** How long conversations have waited for news of a message, by its local id. */
  private waits: ReadonlyMap<number, number> = new Map()

  constructor(
    private readonly account: SocketAccount,
    private readonly services: OutboundQueueServices,
  ) {
    this.reading = new GatedWork(services, account, 'OutboundQueue.read', () => this.queueAll())
  }

  add(message: PrivateMessage): void {
    if (this.underWay.has(message.id)) this.again.add(message.id)
    // What is older goes first, and that is just being read, or will be. Whether a file has arrived says its row.
    if (this.reading.isRunning || message.type !== 'text') void this.reading.run()
    else if (!this.heldUp.has(message.receiverId)) this.queue(message)
  }

  close(): void {
    this.reading.close()
  }

  private async queueAll(): Promise<void> {
    const { messages, settle } = this.services
    const { id } = this.account
    // Whoever is held up from now on waits for the next reading.
    const heldUp = [...this.heldUp]
    const begunAt = performance.now()
    const before = await this.getOldestUnconfirmed()
    await within(longestSettling, settle(id)).catch(() => {})
    const after = await this.getOldestUnconfirmed()
    const sending = await messages.getSendingMessages(id)
    for (const peerId of heldUp) this.heldUp.delete(peerId)
    const unsettled = [...after].filter(([peerId, localId]) => before.get(peerId) === localId)
    this.holdUp(unsettled, performance.now() - begunAt)
    for (const message of sending) this.queue(message)
  }

  /** By the peer. What has left since the question may only be on its way: it holds up nobody. */
  private async getOldestUnconfirmed(): Promise<Map<string, number>> {
    const { messages } = this.services
    const accountId = this.account.id
    const oldest = new Map<string, number>()
    for (const { receiverId: peerId } of await messages.getPendingServerOutBox(accountId)) {
      if (oldest.has(peerId)) continue
      const [localId] = await messages.getPendingLocalIdsInGap({ accountId, peerId }, null, null)
      if (localId !== undefined) oldest.set(peerId, localId)
    }
    return oldest
  }

  /** The answer was an error, or takes a while. Only conversations with messages that may be lost wait for it. */
  private holdUp(unsettled: readonly [peerId: string, localId: number][], asking: number): void {
    const waits = new Map<number, number>()
    for (const [peerId, localId] of unsettled) {
      const waited = (this.waits.get(localId) ?? 0) + asking
      waits.set(localId, waited + settlingPause)
      if (waited > longestWait) continue
      this.heldUp.add(peerId)
      this.reading.runLater(settlingPause)
    }
    this.waits = waits
  }

  private queue(message: PrivateMessage): void {
    // What is written while the way is closed is read when it opens.
    if (this.underWay.has(message.id) || !this.reading.isOpen) return
    this.underWay.add(message.id)
    this.waiting.add(message)
    const { receiverId } = message
    const ready = [this.tails.get(receiverId), this.services.keyNews.ask(message)]
    this.tails.set(
      receiverId,
      Promise.all(ready).then(() => this.sendOldest(receiverId)),
    )
  }

  /** Whoever comes back goes before newer ones that were queued meanwhile. */
  private async sendOldest(peerId: string): Promise<void> {
    const [message] = [...this.waiting].filter(({ receiverId }) => receiverId === peerId).toSorted(inOrder)
    if (!message) return
    this.waiting.delete(message)
    // Otherwise it stays in the database and is read again.
    if (this.reading.isOpen && !this.heldUp.has(peerId)) await this.process(message)
    this.underWay.delete(message.id)
    if (this.again.delete(message.id)) void this.reading.run()
  }

  private async process(message: PrivateMessage): Promise<void> {
    const { guard, processor } = this.services
    const { id, isSignedIn } = this.account
    const process = () => AccountContext.run(id, () => processor.process(message, isSignedIn))
    const processed = await guard.runAsync(process, { context: 'OutboundQueue.send' })
    // The others go on: it may be this one's fault.
    if (!processed.ok) return this.reading.runLater(errorDelay)
    const outcome = processed.value
    if (outcome.is === 'settled') return
    this.heldUp.add(message.receiverId)
    if (outcome.is === 'unknown') void this.reading.run()
    else this.reading.runLater(outcome.delay)
  }
}

/** As they were written. */
const inOrder = (a: PrivateMessage, b: PrivateMessage) => a.sentAt - b.sentAt || Number(a.id) - Number(b.id)

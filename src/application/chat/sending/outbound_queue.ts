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
  /** Asks the service what became of the messages that were sent before. */
  readonly settle: (accountId: string) => Promise<void>
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  readonly gate: EventGateService
  readonly guard: Guard
}

/** Sends the new messages of each account, as soon as the account's connection is ready (its gate is open). */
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
/** In milliseconds, before the service is asked again what became of the messages that were sent before. */
const settlingPause = 1_000
/** In milliseconds: how long a conversation waits to know whether a message has arrived, before it sends newer ones. */
const longestWait = 20_000

/**
 * The waiting messages are rows of the database, which are read whenever the gate opens, so a restart loses nothing.
 * Memory holds only the messages that are queued or being sent. Conversations do not wait for each other. Within a
 * conversation, messages are sent in order where possible, and one that may be lost holds up newer ones, for
 * `longestWait` at most.
 */
class AccountQueue {
  private readonly underWay = new Set<number | null>()
  /** The messages of `underWay` that still wait for their turn in the conversation. */
  private readonly waiting = new Set<PrivateMessage>()
  /**
   * The messages of `underWay` to be sent once more: for example, they were reported as lost before the first try had
   * ended.
   */
  private readonly again = new Set<number | null>()
  /** The peers whose messages wait for an older one, which may be lost or has to be sent later. */
  private readonly heldUp = new Set<string>()
  /** By peer: resolves when the queued messages of the conversation have been handled. */
  private readonly tails = new Map<string, Promise<void>>()
  private readonly reading: GatedWork
  /** How long a conversation has waited for news of a message, in milliseconds, by the message's local id. */
  private waits: ReadonlyMap<number, number> = new Map()

  constructor(
    private readonly account: SocketAccount,
    private readonly services: OutboundQueueServices,
  ) {
    this.reading = new GatedWork(services, account, 'OutboundQueue.read', () => this.queueAll())
  }

  add(message: PrivateMessage): void {
    if (this.underWay.has(message.id)) this.again.add(message.id)
    // The database has to be read: older messages may not be queued yet, and the file of this one may not be uploaded.
    if (this.reading.isRunning || message.type !== 'text') void this.reading.run()
    else if (!this.heldUp.has(message.receiverId)) this.queue(message)
  }

  close(): void {
    this.reading.close()
  }

  private async queueAll(): Promise<void> {
    const { messages, settle } = this.services
    const { id } = this.account
    // Conversations that are held up from now on wait for the next reading.
    const heldUp = [...this.heldUp]
    const begunAt = performance.now()
    const before = await this.getOldestUnconfirmed()
    await within(longestSettling, settle(id)).catch(() => {})
    const after = await this.getOldestUnconfirmed()
    const sending = await messages.getSendingMessages(id)
    for (const peerId of heldUp) this.heldUp.delete(peerId)
    // A message that was sent after the service was asked may only be on its way, and holds up nobody.
    const unsettled = [...after].filter(([peerId, localId]) => before.get(peerId) === localId)
    this.holdUp(unsettled, performance.now() - begunAt)
    for (const message of sending) this.queue(message)
  }

  /** Returns the local id of the oldest unacknowledged message, by peer. */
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

  /**
   * Holds up the conversations with messages that may be lost, until the service says what became of them, or
   * `longestWait` is over. `asking`: how long the question has just taken, in milliseconds.
   */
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
    // Messages that are written while the gate is closed are read from the database when it opens.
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

  /** Sends the oldest waiting message: one that is tried again goes before newer ones that were queued meanwhile. */
  private async sendOldest(peerId: string): Promise<void> {
    const [message] = [...this.waiting].filter(({ receiverId }) => receiverId === peerId).toSorted(inOrder)
    if (!message) return
    this.waiting.delete(message)
    // If the message cannot be sent now, it stays in the database and is read again.
    if (this.reading.isOpen && !this.heldUp.has(peerId)) await this.process(message)
    this.underWay.delete(message.id)
    if (this.again.delete(message.id)) void this.reading.run()
  }

  private async process(message: PrivateMessage): Promise<void> {
    const { guard, processor } = this.services
    const { id, isSignedIn } = this.account
    const process = () => AccountContext.run(id, () => processor.process(message, isSignedIn))
    const processed = await guard.runAsync(process, { context: 'OutboundQueue.send' })
    // The other messages go on, because the error may concern only this one.
    if (!processed.ok) return this.reading.runLater(errorDelay)
    const outcome = processed.value
    if (outcome.is === 'settled') return
    this.heldUp.add(message.receiverId)
    if (outcome.is === 'unknown') void this.reading.run()
    else this.reading.runLater(outcome.delay)
  }
}

/** In the order in which the messages were written. */
const inOrder = (a: PrivateMessage, b: PrivateMessage) => a.sentAt - b.sentAt || Number(a.id) - Number(b.id)

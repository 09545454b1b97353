import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { EventGateService } from '@/application/socket/event_gate'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { within } from '@/core/helpers/within'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'
import { AccountWorkers, type SocketAccount } from './account_workers'
import { GatedWork } from './gated_work'
import type { OutboundMessageProcessor } from './outbound_message_processor'

interface OutboundQueueServices {
  readonly messages: Pick<OutboundMessageRepository, 'getSendingMessages' | 'getPendingServerOutBox'>
  readonly processor: Pick<OutboundMessageProcessor, 'process'>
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
/** So long their conversations wait for an answer, and then go on without it. */
const longestSilence = 20_000

/**
 * What waits is a row in the database, read again whenever the way opens: nothing has to be brought back after a
 * restart. Memory knows only what is under way. Conversations do not wait for each other; within one, messages leave
 * in their order, and none overtakes another whose fate is unknown.
 */
class AccountQueue {
  private readonly underWay = new Set<number | null>()
  /** The peers whose messages wait for an older one, which may be lost or has to be sent later. */
  private readonly heldUp = new Set<string>()
  /** The end of each conversation's work, by the peer. */
  private readonly tails = new Map<string, Promise<void>>()
  private readonly reading: GatedWork
  /** By the clock of the timers. */
  private silentSince: number | null = null

  constructor(
    private readonly account: SocketAccount,
    private readonly services: OutboundQueueServices,
  ) {
    this.reading = new GatedWork(services, account, 'OutboundQueue.read', () => this.queueAll())
  }

  add(message: PrivateMessage): void {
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
    const isSettled = await within(longestSettling, settle(id)).then(
      () => true,
      () => false,
    )
    this.heldUp.clear()
    if (isSettled) this.silentSince = null
    else await this.holdUpUnsettled()
    for (const message of await messages.getSendingMessages(id)) this.queue(message)
  }

  /** On a slow line the answer takes a while. Only conversations with messages that may be lost wait for it. */
  private async holdUpUnsettled(): Promise<void> {
    this.silentSince ??= performance.now()
    if (performance.now() - this.silentSince > longestSilence) return
    const unsettled = await this.services.messages.getPendingServerOutBox(this.account.id)
    for (const { receiverId } of unsettled) this.heldUp.add(receiverId)
    this.reading.runLater(settlingPause)
  }

  private queue(message: PrivateMessage): void {
    if (this.underWay.has(message.id)) return
    this.underWay.add(message.id)
    const before = this.tails.get(message.receiverId) ?? Promise.resolve()
    const tail = before.then(() => this.send(message))
    this.tails.set(message.receiverId, tail)
  }

  private async send(message: PrivateMessage): Promise<void> {
    // Otherwise it stays in the database and is read again.
    if (this.reading.isOpen && !this.heldUp.has(message.receiverId)) await this.process(message)
    this.underWay.delete(message.id)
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

import type { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import type { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import type { EventGateService } from '@/application/abstractions/socket/event_gate'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { PrivateMessageSendingEvent } from '@/domain/events/private_messages/sending_events'
import type { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { AccountWorkers, type SocketAccount } from './account_workers'
import { GatedWork } from './gated_work'
import type { OutboundMessageProcessor } from './outbound_message_processor'

interface OutboundQueueServices {
  readonly messages: Pick<OutboundMessageRepository, 'getSendingMessages'>
  readonly processor: Pick<OutboundMessageProcessor, 'process'>
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  readonly gate: EventGateService
  readonly guard: Guard
}

/** Sends what the accounts have written, as soon as each one's way is open. */
export class OutboundQueue extends AccountWorkers<AccountQueue> {
  constructor(services: OutboundQueueServices, events: DomainEventStream) {
    super(services.accounts, (account) => new AccountQueue(account, services))
    events.on(PrivateMessageSendingEvent).subscribe(({ message }) => {
      if (message.type === 'text') this.enqueue(message)
    })
  }

  /** A stored message is ready to be sent. One with a file is so when the file is on the server. */
  enqueue(message: PrivateMessage): void {
    this.of(message.userAccountId)?.add(message)
  }
}

const errorDelay = 15_000

/**
 * What waits is a row in the database, read again whenever the way opens: nothing has to be brought back after a
 * restart. Memory knows only what is under way. Conversations do not wait for each other; within one, messages leave
 * in their order.
 */
class AccountQueue {
  private readonly underWay = new Set<number | null>()
  /** Messages whose files are on the server: their rows do not say so. */
  private readonly uploaded = new Set<number | null>()
  /** The end of each conversation's work, by the peer. */
  private readonly tails = new Map<string, Promise<void>>()
  private readonly reading: GatedWork

  constructor(
    private readonly account: SocketAccount,
    private readonly services: OutboundQueueServices,
  ) {
    this.reading = new GatedWork(services, account, 'OutboundQueue.read', () => this.queueAll())
  }

  add(message: PrivateMessage): void {
    if (message.type !== 'text') this.uploaded.add(message.id)
    this.queue(message)
  }

  close(): void {
    this.reading.close()
  }

  private async queueAll(): Promise<void> {
    for (const message of await this.services.messages.getSendingMessages(this.account.id)) {
      if (message.type === 'text' || this.uploaded.has(message.id)) this.queue(message)
    }
  }

  private queue(message: PrivateMessage): void {
    if (this.underWay.has(message.id)) return
    this.underWay.add(message.id)
    const before = this.tails.get(message.receiverId) ?? Promise.resolve()
    const tail = before.then(() => this.send(message))
    this.tails.set(message.receiverId, tail)
  }

  private async send(message: PrivateMessage): Promise<void> {
    // Otherwise it stays in the database until the way opens.
    if (this.reading.isOpen) {
      const { guard, processor } = this.services
      const { id, isSignedIn } = this.account
      const process = () => AccountContext.run(id, () => processor.process(message, isSignedIn))
      const processed = await guard.runAsync(process, { context: 'OutboundQueue.send' })
      const delay = processed.ok ? processed.value : errorDelay
      if (delay === null) this.uploaded.delete(message.id)
      else this.reading.runLater(delay)
    }
    this.underWay.delete(message.id)
  }
}

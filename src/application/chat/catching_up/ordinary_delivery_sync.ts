import { map, merge } from 'rxjs'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { AccountWorkers } from '@/application/socket/account_workers'
import { AccountContext } from '@/core/context/account_context'
import type { Conversation } from '@/domain/chat/chats/conversation'
import {
  PrivateMessageReceivedEvent,
  SyncOfflinePrivateMessagesEvent,
} from '@/domain/chat/messages/receiving_events'
import { AccountDeliveries, type DeliveryServices } from './account_deliveries'

/**
 * Fetches the messages that waited for this device, except for timed ones, and confirms all that has arrived: up to one
 * position in each conversation.
 */
export class OrdinaryDeliverySync extends AccountWorkers<AccountDeliveries> {
  constructor(
    private readonly services: DeliveryServices,
    events: DomainEventStream,
  ) {
    super(services.accounts, (account) => new AccountDeliveries(account, services))
    merge(events.on(PrivateMessageReceivedEvent), events.on(SyncOfflinePrivateMessagesEvent))
      .pipe(map(({ forUserId }) => forUserId))
      .subscribe((accountId) => this.of(accountId)?.confirming.run())
  }

  /** In the background, in this order. */
  recover(accountId: string, peerIds: readonly string[]): void {
    this.of(accountId)?.recover(peerIds)
  }

  /** The user looks at the conversation: it does not wait for the others. */
  async recoverOnDemand({ accountId, peerId }: Conversation): Promise<void> {
    await AccountContext.run(accountId, () => this.of(accountId)?.recoverNow(peerId))
  }

  /** The user has leapt over what waited, up to the message. */
  async finishJump(conversation: Conversation, messageId: string): Promise<void> {
    await this.services.store.finishJump(conversation, messageId)
    this.of(conversation.accountId)?.confirming.run()
  }
}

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
 * Fetches the messages that waited for this device, except for timed ones, and acknowledges what has arrived: for each
 * conversation everything up to one message.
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

  /** Fetches the waiting messages of these peers in the background, in the given order. */
  recover(accountId: string, peerIds: readonly string[]): void {
    this.of(accountId)?.recover(peerIds)
  }

  /** Fetches the messages of a conversation that the user looks at, without waiting for the others. */
  async recoverOnDemand({ accountId, peerId }: Conversation): Promise<void> {
    await AccountContext.run(accountId, () => this.of(accountId)?.recoverNow(peerId))
  }

  /** Notes that the user has jumped over the waiting messages, up to this one: all of them count as arrived. */
  async finishJump(conversation: Conversation, messageId: string): Promise<void> {
    await this.services.store.finishJump(conversation, messageId)
    this.of(conversation.accountId)?.confirming.run()
  }
}

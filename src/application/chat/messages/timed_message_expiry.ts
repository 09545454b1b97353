import { merge } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import {
  PrivateMessageReceivedSeenEvent,
  PrivateMessageSeenEvent,
} from '@/domain/chat/messages/receiving_events'
import type { TimedMessageRepository } from '@/domain/chat/messages/timed_message_repository'

/** In milliseconds. A timer does not run for longer, because the clock can be corrected meanwhile. */
const longestDelay = 60_000

/**
 * Removes the timed messages of all accounts when they expire. Screens that follow the database need no timers for
 * this.
 */
export class TimedMessageExpiry {
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly messages: TimedMessageRepository,
    private readonly accounts: AuthStateManager,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
    events: DomainEventStream,
  ) {
    merge(events.on(PrivateMessageSeenEvent), events.on(PrivateMessageReceivedSeenEvent)).subscribe(
      ({ forUserId }) => this.run(forUserId),
    )
  }

  /** To be called at the start, and whenever timers may have been suspended. */
  runForAll(): void {
    for (const { userId } of this.accounts.accounts) this.run(userId)
  }

  private run(accountId: string): void {
    void AccountContext.run(accountId, () =>
      this.guard.runBoundary(() => this.expire(accountId), 'TimedMessageExpiry.expire'),
    )
  }

  private async expire(accountId: string): Promise<void> {
    while ((await this.messages.removeExpired(accountId)).size > 0);
    const next = await this.messages.nextExpiry(accountId)
    clearTimeout(this.timers.get(accountId))
    if (next === null || !this.accounts.captureSession(accountId)) return
    const delay = Math.min(Math.max(next - this.time.now(), 0), longestDelay)
    this.timers.set(
      accountId,
      setTimeout(() => this.run(accountId), delay),
    )
  }
}

import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Guard } from '@/core/errors/guard'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'

const firstDelay = 10_000
const longestDelay = 60_000

/**
 * Asks the service about messages whose acknowledgement does not come, until all are settled or the account signs out.
 */
export class AckTimeoutTracker {
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly messages: Pick<OutboundMessageRepository, 'getPendingServerOutBox'>,
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly guard: Guard,
    /** Asks the service what became of the account's messages, and applies the answer. */
    private readonly ask: (accountId: string) => void,
  ) {}

  /** Called when the account sends a message. If a check is planned already, that one includes the message. */
  track(accountId: string, delay = firstDelay): void {
    if (this.timers.has(accountId)) return
    const check = () => {
      this.timers.delete(accountId)
      void this.guard.runBoundary(() => this.check(accountId, delay), 'AckTimeoutTracker.check')
    }
    this.timers.set(accountId, setTimeout(check, delay))
  }

  private async check(accountId: string, delay: number): Promise<void> {
    if (!this.accounts.captureSession(accountId)) return
    if ((await this.messages.getPendingServerOutBox(accountId)).length === 0) return
    this.ask(accountId)
    this.track(accountId, Math.min(delay * 2, longestDelay))
  }
}

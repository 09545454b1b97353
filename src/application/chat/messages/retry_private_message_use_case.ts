import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, RateLimitFailure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'
import type { ChatCooldownService } from '../sending/chat_cooldown_service'

export class RetryPrivateMessageUseCase extends AccountUseCase<PrivateMessage, { localId: number }> {
  constructor(
    private readonly messages: OutboundMessageRepository,
    private readonly cooldowns: ChatCooldownService,
    private readonly accounts: AuthStateManager,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {
    super()
  }

  protected async execute({ localId }: { localId: number }): Promise<Result<PrivateMessage>> {
    const context = 'RetryPrivateMessageUseCase'
    return flatResult(await this.guard.runAsync(() => this.retry(localId), { context }))
  }

  private async retry(localId: number): Promise<Result<PrivateMessage>> {
    const accountId = AccountContext.currentId
    const isSignedIn = this.accounts.captureSession(accountId)
    const cooldown = await this.cooldowns.remainingMs(accountId, 'send')
    if (!isSignedIn?.()) return failed(new AuthenticationFailure())
    if (cooldown > 0) return failed(new RateLimitFailure())
    const message = await this.messages.claimFailedForRetry(accountId, localId)
    // The message does not count as failed any more: for example, it was retried already, or was acknowledged late.
    if (!message) return failed(new ValidationFailure())
    this.events.publish(new PrivateMessageSendingEvent(message))
    return success(message)
  }
}

import { DomainEvent } from '@/domain/events/domain_event'
import type { Chat } from './chat'

/** The chat as it is stored now. Who shows it with a higher `projectionVersion` has heard of something newer. */
export class ChatChangedEvent extends DomainEvent {
  constructor(readonly chat: Chat) {
    super()
  }

  get forUserId(): string {
    return this.chat.userAccountId
  }
}

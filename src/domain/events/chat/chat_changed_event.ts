import type { Chat } from '@/domain/entities/chat/chat'
import { DomainEvent } from '../domain_event'

/** The chat as it is stored now. Who shows it with a higher `projectionVersion` has heard of something newer. */
export class ChatChangedEvent extends DomainEvent {
  constructor(readonly chat: Chat) {
    super()
  }

  get forUserId(): string {
    return this.chat.userAccountId
  }
}

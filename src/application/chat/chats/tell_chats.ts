import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { Chat } from '@/domain/chat/chats/chat'
import { ChatChangedEvent } from '@/domain/chat/chats/chat_changed_event'

/** Tells those who show chats what the stores have changed in them. */
export function tellChats(events: DomainEventPublisher, chats: readonly (Chat | null)[]): void {
  for (const chat of chats) {
    if (chat) events.publish(new ChatChangedEvent(chat))
  }
}

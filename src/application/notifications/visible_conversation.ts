import { BehaviorSubject } from 'rxjs'
import { conversationKeyOf } from '@/domain/chat/chats/conversation'

export interface ConversationInFront {
  readonly accountId: string
  readonly conversationKey: string
}

/** Knows which conversation the user is looking at, so that no notification about it appears. */
export class VisibleConversation {
  private readonly conversations = new BehaviorSubject<ConversationInFront | null>(null)
  /** Emits the present conversation on subscription, and then every change. */
  readonly changes$ = this.conversations.asObservable()

  get current(): ConversationInFront | null {
    return this.conversations.value
  }

  /** Marks the conversation as visible. Returns a function that ends this if no other conversation has replaced it. */
  show(accountId: string, peerId: string): () => void {
    const conversation = { accountId, conversationKey: conversationKeyOf({ accountId, peerId }) }
    this.conversations.next(conversation)
    return () => {
      if (this.current === conversation) this.conversations.next(null)
    }
  }
}

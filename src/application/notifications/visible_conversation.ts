import { BehaviorSubject } from 'rxjs'
import { conversationKeyOf } from '@/domain/chat/chats/conversation'

export interface ConversationInFront {
  readonly accountId: string
  readonly conversationKey: string
}

/** Which conversation is really before its user's eyes, so that no notification of it has to appear. */
export class VisibleConversation {
  private readonly conversations = new BehaviorSubject<ConversationInFront | null>(null)
  /** Begins with the present one. */
  readonly changes$ = this.conversations.asObservable()

  get current(): ConversationInFront | null {
    return this.conversations.value
  }

  /** Returns the way to withdraw it, which leaves alone what another page has shown since. */
  show(accountId: string, peerId: string): () => void {
    const conversation = { accountId, conversationKey: conversationKeyOf({ accountId, peerId }) }
    this.conversations.next(conversation)
    return () => {
      if (this.current === conversation) this.conversations.next(null)
    }
  }
}

import { BehaviorSubject } from 'rxjs'

export interface ConversationInFront {
  readonly accountId: string
  /** The same whichever of its two users reads it; push messages of a chat carry it too. */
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
  show(accountId: string, peerUserId: string): () => void {
    // By character codes, as everywhere else; a locale would sort in its own way.
    const conversation = { accountId, conversationKey: [accountId, peerUserId].sort().join('_') }
    this.conversations.next(conversation)
    return () => {
      if (this.current === conversation) this.conversations.next(null)
    }
  }
}

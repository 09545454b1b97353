import type { AuthStateManager } from '@/application/abstractions/auth_state_manager'

export interface OpenChat {
  readonly peerUserId: string
  /** Its user looks at older messages and does not see what arrives. */
  isScrolledUp: boolean
}

/** Knows which conversation is on screen, and so which messages its user sees as they arrive. */
export class ChatPresenceService {
  private readonly chats: OpenChat[] = []

  constructor(private readonly accounts: Pick<AuthStateManager, 'currentUserId'>) {}

  /** A chat's page opens, on top of all others. */
  enterChat(peerUserId: string): OpenChat {
    const chat = { peerUserId, isScrolledUp: false }
    this.chats.push(chat)
    return chat
  }

  exitChat(chat: OpenChat): void {
    const index = this.chats.indexOf(chat)
    if (index >= 0) this.chats.splice(index, 1)
  }

  /** Whether the user looks at this conversation, wherever in it. */
  isInFront(accountId: string, peerUserId: string): boolean {
    return this.accounts.currentUserId === accountId && this.chats.at(-1)?.peerUserId === peerUserId
  }

  messageShouldBeMarkedSeen(accountId: string, peerUserId: string): boolean {
    return this.isInFront(accountId, peerUserId) && this.chats.at(-1)?.isScrolledUp === false
  }
}

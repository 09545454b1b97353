import type { AuthStateManager } from '@/application/account/auth_state_manager'

export interface OpenChat {
  readonly peerUserId: string
}

/** Knows which conversations are open, and which of them was opened last. */
export class ChatPresenceService {
  private readonly chats: OpenChat[] = []

  constructor(private readonly accounts: Pick<AuthStateManager, 'currentUserId'>) {}

  /** Called when the page of a chat opens, on top of all others. */
  enterChat(peerUserId: string): OpenChat {
    const chat = { peerUserId }
    this.chats.push(chat)
    return chat
  }

  exitChat(chat: OpenChat): void {
    const index = this.chats.indexOf(chat)
    if (index >= 0) this.chats.splice(index, 1)
  }

  /** Whether a chat is open, of any account. */
  get isChatOpen(): boolean {
    return this.chats.length > 0
  }

  /** Whether the chat with this person is open, perhaps below others. */
  isOpen(peerUserId: string): boolean {
    return this.chats.some((chat) => chat.peerUserId === peerUserId)
  }

  isInFront(accountId: string, peerUserId: string): boolean {
    return this.accounts.currentUserId === accountId && this.chats.at(-1)?.peerUserId === peerUserId
  }
}

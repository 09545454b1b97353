import type { Observable } from 'rxjs'
import type { Conversation } from '@/domain/chat/chats/conversation'

interface OpenChatOptions {
  /** The chat takes the place of the page in front. */
  isReplacing?: boolean
  /** Opens the chat at its newest message, wherever the user left it: for taps on a notification. */
  isAtNewest?: boolean
}

export const chatRouteName = ({ accountId, peerId }: Conversation): string => `chat/${accountId}/${peerId}`

/** Opens a chat from any other feature. */
export abstract class PrivateMessageRouteBuilder {
  /** Emits conversations whose page is already open and should go to its newest message. */
  abstract readonly newestWanted: Observable<Conversation>
  /**
   * `accountId` is the account on screen. A chat that is already open below other pages comes back to the front, unless
   * the user is busy on one of these.
   */
  abstract openChat(conversation: Conversation, options?: OpenChatOptions): void
}

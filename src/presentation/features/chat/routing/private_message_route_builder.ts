import type { Observable } from 'rxjs'
import type { Conversation } from '@/domain/chat/chats/conversation'

interface OpenChatOptions {
  /** The chat takes the place of the page in front. */
  isReplacing?: boolean
  /** The user has tapped the news of a message: the chat shows its newest one, wherever it was left. */
  isAtNewest?: boolean
}

/** Names the page of a conversation. */
export const chatRouteName = ({ accountId, peerId }: Conversation): string => `chat/${accountId}/${peerId}`

/** The way into a conversation, for whoever knows its peer. */
export abstract class PrivateMessageRouteBuilder {
  /** Conversations whose page is open already, and is to show its newest message. */
  abstract readonly newestWanted: Observable<Conversation>
  /** `accountId` is the account on screen. A chat that lies below other pages comes back to the front. */
  abstract openChat(conversation: Conversation, options?: OpenChatOptions): void
}

import type { Chat } from '@/domain/entities/chat/chat'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { RecoveredChat } from '@/domain/repositories/chat_repository'

/** A chat as it is stored, and as it would be if the news were all that is known. */
export interface ChatNews {
  readonly stored: Chat | null
  readonly proposed: Chat
  /** For what the server's inbox or the stored messages tell of the past; null for what has just happened. */
  readonly recovery: Recovery | null
  readonly facts: ConversationFacts
}

export type Recovery = Omit<RecoveredChat, 'chat'>

/** What is stored about the conversation beside its chat. */
export interface ConversationFacts {
  /** The message with the local id that the news name, when it is one of this conversation. */
  readonly message: PrivateMessage | null
  /** The message with the server's id that the news name was deleted or cleared on this device, or has expired. */
  readonly isHidden: boolean
  readonly unreadMessageCount: number
  /** The server knows that all messages up to this one have arrived. */
  readonly deliveredThroughMessageId: string | null
  /** The newest message that is not timed, null when there is none; undefined when nobody has said. */
  readonly ordinaryHead: string | null | undefined
  /** Whether the conversation was cleared on this device up to the message or further. */
  readonly isCleared: (messageId: string) => boolean
  /** Whether the stored history reaches up to the message. */
  readonly coversHistory: (messageId: string) => boolean
  readonly now: number
}

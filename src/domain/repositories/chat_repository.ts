import type { Result } from '@/core/errors/result'
import type { FileRequestSource } from '@/domain/constants/file_request_source'
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { SeenPreview } from '@/domain/events/chat/chat_changed_event'

/** The last chat of a page: the next one continues after it. */
export type ChatPageCursor = Pick<Chat, 'peerId' | 'lastMessageTime'>

/** A conversation as the server or the stored messages tell it, for a chat that may know better meanwhile. */
export interface RecoveredChat {
  readonly chat: Chat
  /** The `projectionVersion` that the chat had when this was found out; newer previews then stay. */
  readonly expectedVersion?: number
  /** The server's newest message that is not timed, null when it has none; left out when it does not say. */
  readonly ordinaryHead?: string | null
  /** What is stored of an own message counts, though the chat has not heard of its acknowledgement. */
  readonly reconcilePendingPreview?: boolean
}

/** A stored message that may have become the newest of its conversation. */
export interface LiveMessage extends Conversation {
  readonly localId: number
  readonly messageId: string | null
  readonly isIncoming: boolean
}

export interface AcknowledgedMessage extends Conversation {
  readonly localId: number
  readonly messageId: string
}

/** Messages of the account that its peer has seen, from the first to the last. */
export interface SeenRange extends Conversation {
  readonly firstMessageId: string
  readonly lastMessageId: string
}

export interface SeenTimedMessage {
  readonly accountId: string
  readonly localId: number
  readonly messageId: string
}

export interface ChatWithSeenPreview {
  readonly chat: Chat
  readonly outgoingSeen: SeenPreview
}

/** The chats of all accounts on this device. Whatever order news come in, a chat never falls back behind what it shows. */
export abstract class ChatRepository {
  abstract getChatByPeerId(conversation: Conversation): Promise<Result<Chat | null>>
  abstract getChatsByPeerIds(accountId: string, peerIds: Iterable<string>): Promise<Result<Chat[]>>
  /** The next 30 chats: those with deliveries to confirm first, then the newest. */
  abstract getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<Result<Chat[]>>
  /** Answers whether the chat is new. */
  abstract upsertChat(chat: Chat): Promise<Result<boolean>>
  /** Merges a window of the server's inbox into the stored chats, all or none, and answers them as they are now. */
  abstract mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Result<Chat[]>>
  abstract markAsRead(conversation: Conversation): Promise<Result<void>>
  /** Answers whether the chat is new, and null when the message has no place in it. */
  abstract projectLiveMessage(message: LiveMessage): Promise<Result<boolean | null>>
  /** These three answer null when the chat does not show the message, or nothing has changed. */
  abstract confirmSendAckPreview(message: AcknowledgedMessage): Promise<Result<Chat | null>>
  abstract projectOutgoingRangeSeen(range: SeenRange): Promise<Result<ChatWithSeenPreview | null>>
  abstract projectOutgoingTimedSeen(message: SeenTimedMessage): Promise<Result<ChatWithSeenPreview | null>>
  /** Lets the account read the file of a message for a short time. */
  abstract getFileAccessToken(
    file: { senderId: string; messageId: string | null; fileId: string | null },
    source: FileRequestSource,
  ): Promise<Result<string>>
}

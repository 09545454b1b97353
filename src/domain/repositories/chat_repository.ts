import type { Result } from '@/core/errors/result'
import type { FileRequestSource } from '@/domain/constants/file_request_source'
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { ChatChangeReason } from '@/domain/events/chat/chat_changed_event'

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

export interface StoredMessage {
  readonly accountId: string
  readonly localId: number
  /** Null for an own message that the server does not know yet. */
  readonly messageId: string | null
}

/** Messages of the account that its peer has seen, from the first to the last. */
export interface SeenRange extends Conversation {
  readonly firstMessageId: string
  readonly lastMessageId: string
}

/** A chat as it is stored now, and what has changed it. */
export interface ChatChange {
  readonly chat: Chat
  readonly reason: ChatChangeReason
}

export interface MessageFile {
  readonly senderId: string
  readonly messageId: string | null
  readonly fileId: string | null
}

/** The chats of all accounts on this device. Whatever order news come in, a chat never falls back behind what it shows. */
export abstract class ChatRepository {
  abstract getChatByPeerId(conversation: Conversation): Promise<Result<Chat | null>>
  abstract getChatsByPeerIds(accountId: string, peerIds: Iterable<string>): Promise<Result<Chat[]>>
  /** The next 30 chats: those with deliveries to confirm first, then the newest. */
  abstract getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<Result<Chat[]>>
  abstract markAsRead(conversation: Conversation): Promise<Result<void>>

  /** These two merge what is known of chats into the stored ones, and answer them as they are then. */
  abstract upsertChat(chat: Chat): Promise<Result<Chat | null>>
  /** Up to a window of the server's inbox, all or none. */
  abstract mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Result<Chat[]>>

  /** These follow the stored messages. They answer null when the chat has nothing to do with it. */
  abstract projectLiveMessage(message: StoredMessage): Promise<Result<Chat | null>>
  abstract confirmSendAckPreview(message: StoredMessage): Promise<Result<ChatChange | null>>
  abstract projectOutgoingRangeSeen(range: SeenRange): Promise<Result<ChatChange | null>>
  abstract projectOutgoingTimedSeen(message: StoredMessage): Promise<Result<ChatChange | null>>
  /**
   * After messages were edited, deleted or cleared: shows the newest that is left. `removedIds` are those that the
   * server has deleted, which need not be stored here.
   */
  abstract refreshPreview(
    conversation: Conversation,
    removedIds?: ReadonlySet<string>,
  ): Promise<Result<Chat | null>>

  /** Lets the account read the file of a message for a short time. */
  abstract getFileAccessToken(file: MessageFile, source: FileRequestSource): Promise<Result<string>>
}

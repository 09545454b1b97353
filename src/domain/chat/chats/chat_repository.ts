import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import type { Chat, ListedChat } from './chat'
import type { Conversation } from './conversation'

/** The last chat of a page. The next page continues after it. */
export type ChatPageCursor = Pick<Chat, 'peerId' | 'lastMessageTime' | 'hasPendingDelivery'>

/** A chat according to the server's inbox, its list of conversations. Some details are unknown there. */
export interface RecoveredChat {
  readonly chat: Chat
  /** The `projectionVersion` of the stored chat when the server was asked; 0 if there was no stored chat. */
  readonly expectedVersion?: number
  /** The newest message that is not timed; null if there is none, undefined if the server does not say. */
  readonly ordinaryHead?: string | null
}

export interface MessageFileReference {
  readonly senderId: string
  readonly messageId: string | null
  readonly fileId: string
}

/**
 * The chats of all accounts on this device. Updates can come in any order: an outdated one never replaces newer data.
 */
export abstract class ChatRepository {
  abstract getChatByPeerId(conversation: Conversation): Promise<Chat | null>
  /** Returns the next 30 chats: first those with a pending delivery, then the others, each from the newest on. */
  abstract getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<ListedChat[]>
  /** Emits the rows of the chats that a commit has changed, for all accounts. Screens then read these chats again. */
  abstract readonly changedRows: Observable<ReadonlySet<number>>
  /** Returns the account's chats that are in these rows, in no particular order. */
  abstract getChatsInRows(accountId: string, rows: ReadonlySet<number>): Promise<ListedChat[]>
  abstract markAsRead(conversation: Conversation): Promise<void>

  /** Merges a part of the server's inbox into the stored chats, all or none, and returns the resulting chats. */
  abstract mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Chat[]>
  /** Updates the chat after its stored messages have changed in any way. */
  abstract refreshPreview(conversation: Conversation): Promise<void>

  /** Returns a token with which the account can download a message's file for a short time. */
  abstract getFileAccessToken(file: MessageFileReference, source: FileRequestSource): Promise<Result<string>>
}

import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import type { Chat, ListedChat } from './chat'
import type { Conversation } from './conversation'

/** The last chat of a page: the next one continues after it. */
export type ChatPageCursor = Pick<Chat, 'peerId' | 'lastMessageTime' | 'hasPendingDelivery'>

/** A conversation as the server's inbox tells it: its chat, as far as that can be known from there. */
export interface RecoveredChat {
  readonly chat: Chat
  /** The `projectionVersion` that the stored chat had when the server was asked, 0 without one. */
  readonly expectedVersion?: number
  /** The newest message that is not timed, null when there is none; left out when the server does not say. */
  readonly ordinaryHead?: string | null
}

export interface MessageFileReference {
  readonly senderId: string
  readonly messageId: string | null
  readonly fileId: string
}

/** The chats of all accounts on this device. Whatever order news come in, a chat never falls back behind what it shows. */
export abstract class ChatRepository {
  abstract getChatByPeerId(conversation: Conversation): Promise<Chat | null>
  /** The next 30 chats: those with deliveries to confirm first, then the newest. */
  abstract getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<ListedChat[]>
  /** After each commit, what it has touched of the chats of all accounts: whoever shows some reads these again. */
  abstract readonly changedRows: Observable<ReadonlySet<number>>
  /** Those of the account that are there, in no order. */
  abstract getChatsInRows(accountId: string, rows: ReadonlySet<number>): Promise<ListedChat[]>
  abstract markAsRead(conversation: Conversation): Promise<void>

  /** Merges a window of the server's inbox into the stored chats, all or none, and answers them as they are then. */
  abstract mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Chat[]>
  /** Brings a chat into step with the stored messages, whatever has happened to them. */
  abstract refreshPreview(conversation: Conversation): Promise<void>

  /** Lets the account read the file of a message for a short time. */
  abstract getFileAccessToken(file: MessageFileReference, source: FileRequestSource): Promise<Result<string>>
}

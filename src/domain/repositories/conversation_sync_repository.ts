import type { Observable } from 'rxjs'
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { MetadataPage, MetadataPageRequest } from '@/domain/entities/chat/metadata_page'
import type { ConversationSyncState } from '@/domain/entities/history/conversation_sync_state'
import type { HistoryPage } from '@/domain/entities/history/history_page'
import type { HistoryRequest } from '@/domain/entities/history/history_request'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { RecoveredChat } from './chat_repository'

/**
 * Which stretches of each conversation's history are on this device. Like the repositories of messages it throws what
 * goes wrong; an `ObsoleteWorkException` says that something newer has taken the place of what was asked for.
 */
export abstract class ConversationSyncRepository {
  /** Names the account's messages in this database to the server: local ids mean nothing in another one. */
  abstract databaseNamespace(accountId: string): Promise<string>
  abstract syncState(conversation: Conversation): Promise<ConversationSyncState>
  /** Takes the place of any earlier request of the conversation. */
  abstract startHistoryRequest(request: HistoryRequest): Promise<void>
  /** Does nothing when another request has taken its place. */
  abstract cancelHistoryRequest(conversation: Conversation, sessionId: string): Promise<void>
  /** The newest stored message that the server knows and that is not timed. */
  abstract localHistoryHead(conversation: Conversation): Promise<string | null>
  /**
   * Stores a page with all that follows from it, or nothing of it: when `isCurrent` has turned false, or it is not the
   * next page of the open request. Answers its messages as they are stored, without those deleted here.
   */
  abstract reconcileHistory(page: HistoryPage, isCurrent: () => boolean): Promise<PrivateMessage[]>
  /** Notes which conversations have changed. False for a page that is not, or no longer, the next one of the run. */
  abstract acceptMetadataPage(page: MetadataPage): Promise<boolean>
  /** Merges the conversations of an accepted page into the chats. Null when nobody waits for them any more. */
  abstract completeMetadataPage(
    request: MetadataPageRequest,
    conversations: readonly RecoveredChat[],
  ): Promise<Chat[] | null>
  /** Whether the server is known to have a message that is missing here. */
  abstract watchHistoryRecoveryNeeded(conversation: Conversation): Observable<boolean>
}
